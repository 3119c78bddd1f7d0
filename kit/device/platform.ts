/**
 * Reads the global `Capacitor`, which the native app sets before this code runs. So no plugin has to be loaded to
 * know the platform.
 */
export function platform(): 'android' | 'ios' | 'web' {
  return (globalThis as any).Capacitor?.getPlatform?.() ?? 'web'
}

/**
 * Whether pages in an iframe can call the phone's plugins, and through them read the user's token. Capacitor allows it
 * on iPhones, and on Android if the web view is too old for a bridge with `addEventListener`.
 */
export function framesReachPlugins() {
  return platform() === 'ios' || (platform() === 'android' && !(globalThis as any).androidBridge?.addEventListener)
}
