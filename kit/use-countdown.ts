import { onUnmounted, ref } from 'vue'

/** Counts the seconds down to 0 after each `start()`, until the component is unmounted. */
export function useCountdown(seconds: number) {
  const secondsLeft = ref(0)
  let timer: ReturnType<typeof setInterval>
  onUnmounted(() => clearInterval(timer))

  function start() {
    clearInterval(timer)
    // Calculate the remaining time from the clock: phones pause timers while the user looks up the verification code in another app.
    const end = Date.now() + seconds * 1000
    secondsLeft.value = seconds
    timer = setInterval(() => {
      secondsLeft.value = Math.max(0, Math.round((end - Date.now()) / 1000))
      if (!secondsLeft.value)
        clearInterval(timer)
    }, 1000)
  }

  return { secondsLeft, start }
}
