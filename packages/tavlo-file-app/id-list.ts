/** The stored file ids of a record's text field, in which they are joined by ",". */
export function splitIds(text: string | undefined): string[] {
  return text?.split(',').filter(Boolean) ?? []
}

/** The list with one more id. A full list gives up its last one for it; one that is over-full stays as it is. */
export function withId(ids: string[], id: string, count: number): string[] {
  if (ids.includes(id) || ids.length > count)
    return ids
  return [...(ids.length === count ? ids.slice(0, -1) : ids), id]
}
