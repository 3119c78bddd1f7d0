/** In ms. If the user returns from WeChat by its own button, the answer arrives within this time. */
const patience = 3000

let endLastCall = () => {}

/**
 * Waits for WeChat's answer to a call. WeChat never answers if the user returns by the list of open apps, or by "◀" on
 * an iPhone. So this promise resolves to undefined if the user has been back for 3 s without an answer. It also does so
 * when the next call begins, because the plugin then ends the call with an error, on an iPhone even as cancelled.
 */
export async function wechatAnswer<Answer>(call: Promise<Answer>): Promise<Answer | undefined> {
  endLastCall()
  let end!: () => void
  const silence = new Promise<undefined>(resolve => end = () => resolve(undefined))
  endLastCall = end

  let timer: ReturnType<typeof setTimeout> | undefined
  const watchReturn = () => {
    clearTimeout(timer)
    // If the user has only looked into the app and goes back to WeChat, wait again.
    if (!document.hidden)
      timer = setTimeout(end, patience)
  }
  document.addEventListener('visibilitychange', watchReturn)
  // Some phones first ask whether the app may open WeChat. This question takes only the focus from the app. If the user
  // refuses, WeChat never opens, and nothing answers.
  addEventListener('focus', watchReturn)
  try {
    return await Promise.race([call, silence])
  }
  finally {
    document.removeEventListener('visibilitychange', watchReturn)
    removeEventListener('focus', watchReturn)
    clearTimeout(timer)
  }
}
