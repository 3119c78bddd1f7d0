// No page uses this file yet. It is for packages that are added later.
import { JSEncrypt } from 'jsencrypt'
import { publicKey } from './public-key'

/** Encrypts the text by RSA (PKCS#1 v1.5). Returns Base64. */
export async function GetEncryption(text: string) {
  const rsa = new JSEncrypt()
  rsa.setPublicKey(publicKey())
  // Don't encrypt without a key: the library would generate one, and nobody could decrypt the text.
  const encrypted = publicKey() && rsa.encrypt(text)
  if (!encrypted)
    throw new Error('加密失败')
  return encrypted
}
