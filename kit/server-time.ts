/** In ms: how far the services' clock is ahead of the phone's, which may be wrong by hours. */
let lead = 0

/** `date`: the header "date" of a reply that has just arrived, if the server lets the app read it. */
export function noteServerTime(date = '') {
  const time = Date.parse(date)
  // Ignore two dates in one header, as a server behind a proxy may send them.
  if (time)
    lead = time - Date.now()
}

/** Converts a time on the phone's clock to the services' clock. */
export const toServerTime = (time: number) => time + lead
