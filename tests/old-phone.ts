/**
 * Runs in the page before the app. Deletes the functions that the browsers of the oldest supported phones do not have, so that a test
 * fails if the app needs one of them and has no polyfill for it. `checkVisibility` stays, because Playwright needs it: a lint rule
 * forbids it in the app instead. Selectors that these browsers cannot read throw an error, as there.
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
  // `:not()` with a list, or with more than a single class, attribute or the like.
  const unreadable = /:(?:is|where|has)\(|:not\((?!(?:[.#:]?[\w-]+|\[[^\]]*\])\))/
  for (const owner of [Document.prototype, DocumentFragment.prototype, Element.prototype] as Record<string, any>[]) {
    for (const name of ['querySelector', 'querySelectorAll', 'matches', 'closest'].filter(name => name in owner)) {
      const search = owner[name]
      owner[name] = function (selector: string) {
        if (unreadable.test(selector))
          throw new SyntaxError(`'${selector}' is not a valid selector in Chrome 84`)
        return search.call(this, selector)
      }
    }
  }
}
