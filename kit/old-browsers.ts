/*
 * What the browsers of the oldest supported phones lack (Android web view 84, iOS 14.5) and the app or its libraries use.
 * The browser tests take away whatever is newer than these phones, so that nothing else is missed.
 */
function add(home: object, methods: Record<string, (...args: any[]) => unknown>) {
  for (const [name, value] of Object.entries(methods)) {
    if (!(name in home))
      Object.defineProperty(home, name, { value, writable: true, configurable: true })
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
    return this.replace(typeof text === 'string' ? new RegExp(text.replace(/[$()*+.?[\\\]^{|}]/g, '\\$&'), 'g') : text, by)
  },
})
