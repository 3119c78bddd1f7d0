/** Splits a field that contains file ids joined by ",". */
export function splitIds(text: string | undefined): string[] {
  return text?.split(',').filter(Boolean) ?? []
}

/**
 * Adds an id to a list that may have at most `count` ids. In a full list, the new id replaces the last one. A stored
 * list that is already too long stays unchanged: `ImageUpload` asks the user to delete pictures first.
 */
export function withId(ids: string[], id: string, count: number): string[] {
  if (ids.includes(id) || ids.length > count)
    return ids
  return [...(ids.length === count ? ids.slice(0, -1) : ids), id]
}
