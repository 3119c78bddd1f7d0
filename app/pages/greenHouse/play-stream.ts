/** In ms. */
const patience = 15_000

/** Plays an HLS stream, or a plain video file, until it fails or the answered function is called. */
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
    // iPhones lack what the library needs, and play HLS by themselves.
    if (!('MediaSource' in window) || /\.(?:mp4|webm)(?:\?|$)/.test(url)) {
      video.src = url
      return
    }
    const { default: Hls } = await import('hls.js/light')
    if (isStopped)
      return
    // A live stream has no end: what has been played must not fill a small phone's memory.
    const hls = player = new Hls({ backBufferLength: 10 })
    hls.on(Hls.Events.ERROR, (_, { fatal }) => fatal && fail())
    hls.loadSource(url)
    hls.attachMedia(video)
  }

  // A stream that stops is no error to the browser: its last picture would pass for live.
  let seen = -1
  const watch = setInterval(() => {
    if (!video.paused && video.currentTime === seen)
      fail()
    seen = video.currentTime
  }, patience)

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
