/** Whether a token may be sent there: over https, or to this very machine. */
export function isSafeSite(site: string) {
  try {
    const { protocol, hostname } = new URL(site)
    return protocol === 'https:' || (protocol === 'http:' && ['localhost', '127.0.0.1'].includes(hostname))
  }
  catch {
    return false
  }
}

/** The map of the user's area or, with an identity number, of his own land. It holds his token: never log or store it. */
export function mapAddress(site: string, token: object, idCard?: string) {
  const personal = idCard === undefined ? '' : `&idcard=${encodeURIComponent(idCard)}&type=personal`
  return `${site}${site.includes('?') ? '&' : '?'}token=${encodeURIComponent(JSON.stringify(token))}${personal}`
}
