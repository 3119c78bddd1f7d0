// Runs before all other scripts. If one of the files that the app needs to start does not arrive, for example because the phone changes
// from Wi-Fi to mobile data, shows a message and a button to try again.
// This file is not compiled, so it must run on the oldest phones as it is.
{
  const showFailure = () => {
    const text = document.createElement('p')
    text.textContent = '打开失败，请检查网络'
    const button = document.createElement('button')
    button.textContent = '重试'
    button.style.cssText = 'min-width:160px;min-height:48px;margin-top:16px;border:0;border-radius:24px;background:#006cd4;color:#fff;font:inherit'
    button.onclick = () => location.reload()
    document.body.textContent = ''
    document.body.style.cssText = 'padding:35vh 24px 0;font:18px sans-serif;text-align:center'
    document.body.append(text, button)
  }

  addEventListener('error', ({ target }) => {
    // The app adds styles with an `onerror` of their own, and reports their failures itself.
    if (!/^(?:SCRIPT|LINK)$/.test(target.tagName) || target.onerror)
      return
    if (document.readyState === 'loading')
      addEventListener('DOMContentLoaded', showFailure)
    else
      showFailure()
  }, true)
}
