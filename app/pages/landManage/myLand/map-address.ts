/** Whether the user's token may be sent to this site: only by https or to localhost. */
export function isSafeSite(site: string) {
  try {
    const { protocol, hostname } = new URL(site)
    return protocol === 'https:' || (protocol === 'http:' && ['localhost', '127.0.0.1'].includes(hostname))
  }
  catch {
    return false
  }
}

/**
 * The address of the map of the user's area or, with `idCard`, of the user's own land. It contains the user's token, so
 * never log or store it.
 */
export function mapAddress(site: string, token: object, idCard?: string) {
  const personal = idCard === undefined ? '' : `&idcard=${encodeURIComponent(idCard)}&type=personal`
  return `${site}${site.includes('?') ? '&' : '?'}token=${encodeURIComponent(JSON.stringify(token))}${personal}`
}
