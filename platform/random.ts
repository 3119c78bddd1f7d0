/** A random number generator with a fixed seed: it returns the same numbers at each start. */
export function randomFrom(seed: number) {
  let state = seed
  /** Returns a number from 0 up to, but not including, 1. */
  const next = () => {
    state = (state + 0x6D2B79F5) | 0
    let mixed = Math.imul(state ^ (state >>> 15), 1 | state)
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32
  }
  /** Returns an integer; both limits are included. */
  const between = (least: number, most: number) => least + Math.floor(next() * (most - least + 1))
  return {
    between,
    chance: (share: number) => next() < share,
    pick: <Item>(items: readonly Item[]): Item => items[between(0, items.length - 1)]!,
  }
}
