/**
 * The public key for encrypting texts: Base64 without the "BEGIN" and "END" lines. It has a file of its own, so that
 * the app can set it at the start without loading the encryption library.
 */
let key = ''

export const publicKey = () => key

export function setPublicKey(text: string) {
  key = text
}
