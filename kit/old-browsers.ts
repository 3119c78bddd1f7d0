/*
 * Polyfills for the oldest supported phones (Android WebView 84, iOS 14.5), as far as the app or its libraries
 * need them. The browser tests first remove the functions that these phones lack, so that a test fails if a
 * polyfill is missing.
 */
function add(target: object, methods: Record<string, (...args: any[]) => unknown>) {
  for (const [name, value] of Object.entries(methods)) {
    if (!(name in target))
      Object.defineProperty(target, name, { value, writable: true, configurable: true })
  }
}

function at(this: ArrayLike<unknown>, index: number) {
  return this[index < 0 ? this.length + index : index]
}

add(Object, {
  hasOwn: (record: object, key: PropertyKey) => Reflect.getOwnPropertyDescriptor(record, key) !== undefined,
})

add(Array.prototype, {
  at,
  findLast(this: unknown[], test: (item: unknown) => unknown) {
    return [...this].reverse().find(item => test(item))
  },
})

add(String.prototype, {
  at,
  replaceAll(this: string, text: string | RegExp, by: string) {
    const pattern = typeof text === 'string' ? new RegExp(text.replace(/[$()*+.?[\\\]^{|}]/g, '\\$&'), 'g') : text
    return this.replace(pattern, by)
  },
})
