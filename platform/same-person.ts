// The register has names and identity numbers as somebody has typed them: "阿依古丽•买买提" or "…611x". So compare letters
// and digits only.

const plainName = (name: string) => name.replace(/[^\p{L}\p{N}]/gu, '')
const plainNumber = (number: string) => number.replace(/\s/g, '').toUpperCase()

export const isSameName = (one: string, other: string) => plainName(one) === plainName(other)
export const hasInName = (name: string, part: string) => plainName(name).includes(plainName(part))
export const isSameNumber = (one: string, other: string) => plainNumber(one) === plainNumber(other)
