/** The phone's shell announces itself before the app's code runs, so no plugin has to be loaded to know where it runs. */
export function platform(): 'android' | 'ios' | 'web' {
  return (globalThis as any).Capacitor?.getPlatform?.() ?? 'web'
}
