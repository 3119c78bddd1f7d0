const resets: (() => void)[] = []

/** Registers a function that restores a module's initial state. `platform.reset()` calls them all. */
export function onReset(reset: () => void) {
  resets.push(reset)
}

export function resetAll() {
  resets.forEach(reset => reset())
}
