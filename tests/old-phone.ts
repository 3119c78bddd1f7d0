/** Runs in the page before the app: takes away what the browsers of the oldest supported phones (see kit/old-browsers.ts) do not have. `checkVisibility` stays, which Playwright needs: lint keeps it out of the app. */
export function beOldPhone() {
  const newer: [home: object, names: string][] = [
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
  for (const [home, names] of newer) {
    for (const name of names.split(' '))
      Reflect.deleteProperty(home, name)
  }
}
