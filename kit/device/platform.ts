/** The native app sets `Capacitor` before the app's code runs, so no plugin has to be loaded to know the platform. */
export function platform(): 'android' | 'ios' | 'web' {
  return (globalThis as any).Capacitor?.getPlatform?.() ?? 'web'
}
