/** Lets the browser save what lies at an address; an object URL is released when that is surely done. */
export function offer(url: string, name: string) {
  Object.assign(document.createElement('a'), { href: url, download: name }).click()
  setTimeout(() => URL.revokeObjectURL(url), 60_000)
}
