/**
 * The key as Base64, without the "BEGIN" and "END" lines. It is not in `encryption.ts`, because the app sets it at its
 * start, when it does not need the encryption library.
 */
let key = ''

export const publicKey = () => key

export function setPublicKey(text: string) {
  key = text
}
