/**
 * Reads the global `Capacitor`, which the native app sets before this code runs. So no plugin has to be loaded to know the
 * platform.
 */
export function platform(): 'android' | 'ios' | 'web' {
  return (globalThis as any).Capacitor?.getPlatform?.() ?? 'web'
}
