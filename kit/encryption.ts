// Used by no page: offered to feature packages.
import { JSEncrypt } from 'jsencrypt'
import { publicKey } from './public-key'

/** The text under RSA (PKCS#1 v1.5), in Base64. */
export async function GetEncryption(text: string) {
  const rsa = new JSEncrypt()
  rsa.setPublicKey(publicKey())
  // Without a key the library makes up its own, for which nobody has the other half.
  const encrypted = publicKey() && rsa.encrypt(text)
  if (!encrypted)
    throw new Error('加密失败')
  return encrypted
}
