/** Plays an HLS stream, or a plain video file, until the answered function is called. */
export function playStream(video: HTMLVideoElement, url: string, onFailure: () => void) {
  let isStopped = false
  let player: { destroy: () => void } | undefined
  const fail = () => isStopped || onFailure()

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

  video.addEventListener('error', fail)
  start().catch(fail)

  return () => {
    isStopped = true
    video.removeEventListener('error', fail)
    player?.destroy()
    video.removeAttribute('src')
    video.load()
  }
}
