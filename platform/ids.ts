import { createHash, randomUUID } from 'node:crypto'

/** Returns the same id for the same words, so that seeded records keep their ids when the platform restarts. */
export function stableId(...words: (string | number)[]) {
  const hash = createHash('sha256').update(words.join('\n')).digest('hex')
  return [
    hash.slice(0, 8),
    hash.slice(8, 12),
    `4${hash.slice(13, 16)}`,
    `8${hash.slice(17, 20)}`,
    hash.slice(20, 32),
  ].join('-')
}

export const freshId = () => randomUUID() as string
