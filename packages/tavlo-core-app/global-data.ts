/** What pages of different areas know of the phone, for as long as the app runs. */
export const globalData = {
  /** Longitude, a comma and latitude of the home screen's last position. */
  towncode: null as string | null,
  /** An id that some pages fall back on; nothing sets it yet. */
  globleId: '',
}
