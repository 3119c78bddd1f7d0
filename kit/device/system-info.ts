/** The size of the screen in px, and the phone's model. */
export async function systemInfo() {
  const { Device } = await import('@capacitor/device')
  const info = await Device.getInfo()
  return {
    // The width of the app, not of the window: on a wide screen, the app is a column as wide as a phone.
    windowWidth: document.querySelector('#app')?.clientWidth || innerWidth,
    windowHeight: innerHeight,
    pixelRatio: devicePixelRatio,
    statusBarHeight: statusBarHeight(),
    /** "android", "ios" or the operating system of a computer. */
    platform: info.operatingSystem as string,
    brand: info.manufacturer,
    model: info.model,
  }
}

/**
 * The id of the phone. Call this only for users who have agreed to the privacy policy: app stores refuse an app that
 * reads the id earlier.
 */
export async function deviceId() {
  const { Device } = await import('@capacitor/device')
  return (await Device.getId()).identifier
}

function statusBarHeight() {
  const probe = document.createElement('div')
  probe.style.cssText = 'position: fixed; height: env(safe-area-inset-top, 0px)'
  document.body.append(probe)
  const height = probe.offsetHeight
  probe.remove()
  return height
}
