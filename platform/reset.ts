const resets: (() => void)[] = []

/** Registers a function that restores a module's initial state. Tests call these functions with `platform.reset()`. */
export function onReset(reset: () => void) {
  resets.push(reset)
}

export function resetAll() {
  resets.forEach(reset => reset())
}
