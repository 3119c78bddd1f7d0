/** How long the video may freeze before it counts as failed, in ms. */
const freezeTimeout = 15_000

/** Plays an HLS stream or a video file. Returns a function that stops it. */
export function playStream(video: HTMLVideoElement, url: string, onFailure: () => void) {
  let isStopped = false
  let player: { destroy: () => void } | undefined

  function fail() {
    if (isStopped)
      return
    stop()
    onFailure()
  }

  async function start() {
    // Let the browser play video files itself. On iPhones it plays HLS too: they lack MediaSource, which hls.js needs.
    if (!('MediaSource' in window) || /\.(?:mp4|webm)(?:\?|$)/.test(url)) {
      video.src = url
      return
    }
    const { default: Hls } = await import('hls.js/light')
    if (isStopped)
      return
    // Keep only the last 10 s, because a live stream would fill the phone's memory.
    const hls = player = new Hls({ backBufferLength: 10 })
    hls.on(Hls.Events.ERROR, (_, { fatal }) => fatal && fail())
    hls.loadSource(url)
    hls.attachMedia(video)
  }

  // Browsers report no error when a stream freezes. Its last picture looks live: check that the playing time moves on.
  let lastTime = -1
  const watch = setInterval(() => {
    if (!video.paused && video.currentTime === lastTime)
      fail()
    lastTime = video.currentTime
  }, freezeTimeout)

  const ends = ['error', 'ended']
  ends.forEach(end => video.addEventListener(end, fail))
  start().catch(fail)

  function stop() {
    if (isStopped)
      return
    isStopped = true
    clearInterval(watch)
    ends.forEach(end => video.removeEventListener(end, fail))
    player?.destroy()
    video.removeAttribute('src')
    video.load()
  }
  return stop
}
