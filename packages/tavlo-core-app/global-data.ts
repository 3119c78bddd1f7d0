/** Values that pages of different areas share until the app is closed. */
export const globalData = {
  /** Despite its name, `towncode` is the phone's position as "longitude,latitude". The home screen sets it. */
  towncode: null as string | null,
  /**
   * The greenhouse's tab bar passes this value as `id` to the pages that it opens. It has no effect yet: nothing sets
   * it, and those pages do not read `id`.
   */
  globleId: '',
}
