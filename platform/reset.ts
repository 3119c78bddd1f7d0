const resets: (() => void)[] = []

/** Keeps what a module has to do so that the platform is as new. */
export function onReset(reset: () => void) {
  resets.push(reset)
}

export function resetAll() {
  resets.forEach(reset => reset())
}
