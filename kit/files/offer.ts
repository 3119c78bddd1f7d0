/**
 * Saves the file at a URL as a download of the browser. An object URL is released after a minute, when the browser no
 * longer needs it.
 */
export function offer(url: string, name: string) {
  Object.assign(document.createElement('a'), { href: url, download: name }).click()
  setTimeout(() => URL.revokeObjectURL(url), 60_000)
}
