/** Splits a field that contains file ids joined by ",". */
export function splitIds(text: string | undefined): string[] {
  return text?.split(',').filter(Boolean) ?? []
}

/** Adds an id to a list. If the list already has `count` ids, the new one replaces the last. If it has more, it stays unchanged. */
export function withId(ids: string[], id: string, count: number): string[] {
  if (ids.includes(id) || ids.length > count)
    return ids
  return [...(ids.length === count ? ids.slice(0, -1) : ids), id]
}
