import { onUnmounted, ref } from 'vue'

/** Counts the seconds down to 0 after each `start()`, until the component is unmounted. */
export function useCountdown(seconds: number) {
  const secondsLeft = ref(0)
  let timer: ReturnType<typeof setInterval>
  onUnmounted(() => clearInterval(timer))

  /** `since` is in the past if the countdown has begun before the app was restarted. */
  function start(since = Date.now()) {
    clearInterval(timer)
    // Calculate the remaining time from the clock: phones pause timers while the user looks up the code in another app.
    let end = since + seconds * 1000
    const update = () => {
      // The phone's clock may have been set back meanwhile.
      end = Math.min(end, Date.now() + seconds * 1000)
      secondsLeft.value = Math.max(0, Math.round((end - Date.now()) / 1000))
      if (!secondsLeft.value)
        clearInterval(timer)
    }
    timer = setInterval(update, 1000)
    update()
  }

  return { secondsLeft, start }
}
