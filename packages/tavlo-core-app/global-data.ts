/** Values that pages of different areas share until the app is closed. */
export const globalData = {
  /** Despite its name, `towncode` is the phone's position as "longitude,latitude". The home screen sets it. */
  towncode: null as string | null,
  /** The id that the greenhouse's tab bar passes on. Nothing sets it yet. */
  globleId: '',
}
