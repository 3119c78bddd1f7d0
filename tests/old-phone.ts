/**
 * Runs in the page before the app. Deletes the functions that the browsers of the oldest supported phones do not have, so that a test
 * fails if the app needs one of them and has no polyfill for it. `checkVisibility` stays, because Playwright needs it: a lint rule
 * forbids it in the app instead.
 */
export function beOldPhone() {
  const newer: [owner: object, names: string][] = [
    [Array, 'fromAsync'],
    [Array.prototype, 'at findLast findLastIndex toReversed toSorted toSpliced with'],
    [String.prototype, 'at replaceAll isWellFormed toWellFormed'],
    [Object, 'hasOwn groupBy'],
    [Map, 'groupBy'],
    [Set.prototype, 'union intersection difference symmetricDifference isSubsetOf isSupersetOf isDisjointFrom'],
    [Promise, 'any try withResolvers'],
    [URL, 'canParse parse'],
    [AbortSignal, 'abort any timeout'],
    [Crypto.prototype, 'randomUUID'],
    [Element.prototype, 'replaceChildren'],
    [window, 'structuredClone requestIdleCallback Iterator'],
  ]
  for (const [owner, names] of newer) {
    for (const name of names.split(' '))
      Reflect.deleteProperty(owner, name)
  }
}
