/** The key as Base64, without the "BEGIN" and "END" lines. Not in `encryption.ts`, whose library the start does not need. */
let key = ''

export const publicKey = () => key

export function setPublicKey(text: string) {
  key = text
}
