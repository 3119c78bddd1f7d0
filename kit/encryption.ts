// No page of the app uses this module: it is part of the API for feature packages.
import { JSEncrypt } from 'jsencrypt'
import { publicKey } from './public-key'

/** Encrypts the text by RSA (PKCS#1 v1.5). Returns Base64. */
export async function GetEncryption(text: string) {
  const rsa = new JSEncrypt()
  rsa.setPublicKey(publicKey())
  // Without a key, the library would generate one, and nobody could decrypt the text.
  const encrypted = publicKey() && rsa.encrypt(text)
  if (!encrypted)
    throw new Error('加密失败')
  return encrypted
}
