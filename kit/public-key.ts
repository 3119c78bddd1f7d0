/** The Base64 text of the key, without marker lines. Apart from `encryption.ts`, whose library the start does not need. */
let key = ''

export const publicKey = () => key

export function setPublicKey(text: string) {
  key = text
}
