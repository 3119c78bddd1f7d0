/**
 * The key as Base64, without the "BEGIN" and "END" lines. It is not in `encryption.ts`: the app sets the key at its start, and
 * must not load the encryption library for that.
 */
let key = ''

export const publicKey = () => key

export function setPublicKey(text: string) {
  key = text
}
