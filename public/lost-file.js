// Runs before all other scripts, and shows a message if the app cannot start:
// - One of the files that it needs does not arrive, for example because the phone changes from Wi-Fi to mobile data. A button tries again.
// - The phone's browser or web view is too old to read the app's code.
// This file is not compiled, so it must run on phones that are too old for the app as it is: no `?.`, for example.
{
  const showMessage = (message) => {
    const text = document.createElement('p')
    text.textContent = message
    document.body.textContent = ''
    document.body.style.cssText = 'padding:35vh 24px 0;font:18px sans-serif;text-align:center'
    document.body.appendChild(text)
  }

  const showFailure = () => {
    showMessage('打开失败，请检查网络')
    const button = document.createElement('button')
    button.textContent = '重试'
    button.style.cssText = 'min-width:160px;min-height:48px;margin-top:16px;border:0;border-radius:24px;background:#006cd4;color:#fff;font:inherit'
    button.onclick = () => location.reload()
    document.body.appendChild(button)
  }

  // Browsers, extensions and gateways add files of their own to each page. The app can do without them. If settings.js is missing, the app
  // itself says so.
  const isOwnFile = address => address.startsWith(new URL('assets/', document.baseURI).href)

  addEventListener('error', ({ target }) => {
    // The app adds styles with an `onerror` of their own, and reports their failures itself.
    if (!/^(?:SCRIPT|LINK)$/.test(target.tagName) || target.onerror || !isOwnFile(target.src || target.href))
      return
    if (document.readyState === 'loading')
      addEventListener('DOMContentLoaded', showFailure)
    else
      showFailure()
  }, true)

  // By now the app has filled `#app`, if the phone can read its code. All supported versions know `WeakRef`: Chrome 84 and iOS 14.5 were the
  // first to have it.
  addEventListener('load', () => {
    if (window.WeakRef || !document.querySelector('#app:empty'))
      return
    showMessage('手机系统太旧，无法打开本应用。请更新手机系统，或在微信中打开')
    // In the package, the splash screen covers the page until it is hidden.
    const { Capacitor } = window
    if (Capacitor && Capacitor.nativePromise)
      Capacitor.nativePromise('SplashScreen', 'hide')
  })
}
