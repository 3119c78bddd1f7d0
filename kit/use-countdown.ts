import { onUnmounted, ref } from 'vue'

/** Counts seconds down to 0, from each `start()` on, for as long as its component lives. */
export function useCountdown(seconds: number) {
  const secondsLeft = ref(0)
  let timer: ReturnType<typeof setInterval>
  onUnmounted(() => clearInterval(timer))

  function start() {
    clearInterval(timer)
    // By the clock: the phone halts timers while its owner looks a code up among his messages.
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
