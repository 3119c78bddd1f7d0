/*
 * Encrypts with a fresh RSA key pair and decrypts the result again. The failing call must come
 * first, while no public key is set.
 */
import { generateKeyPairSync } from 'node:crypto'
import { JSEncrypt } from 'jsencrypt'
import { expect, it } from 'vitest'
import { GetEncryption } from './encryption'
import { setPublicKey } from './public-key'

it('encrypts a text so that the private key can decrypt it', async () => {
  await expect(GetEncryption('密码')).rejects.toThrow('加密失败')

  const { publicKey, privateKey } = generateKeyPairSync('rsa', { modulusLength: 2048 })
  setPublicKey(publicKey.export({ type: 'spki', format: 'der' }).toString('base64'))
  const encrypted = await GetEncryption('密码')
  const holder = new JSEncrypt()
  holder.setPrivateKey(privateKey.export({ type: 'pkcs1', format: 'pem' }) as string)
  // A 2048-bit key gives 256 bytes. Base64 turns every 3 bytes, and the rest, into 4 characters:
  // 86 × 4 = 344.
  expect([encrypted.length, holder.decrypt(encrypted)]).toEqual([344, '密码'])
})
