/*
 * Tests the ways to sign in, by password, SMS code, one tap and WeChat, and the tokens they lead
 * to. The platform runs on a clock that the tests move forward by changing `now`, so expiry is
 * tested without waiting. SMS codes are read from the platform's inbox, and a token counts as
 * valid if `rolesOf` gets an answer with it.
 */
import { OAuthPassword, OAuthPhoneAndCode, OauthPromiseClient, ResetPwdReq, SendSmsReq, WeiXinLoginRequest, WeiXinRegisterRequest } from '@proto/oauth'
import { OauthUserPromiseClient } from '@proto/oauth-user'
import { Empty, StringValue } from '@proto/types'
import { ZaraPromiseClient } from '@proto/zara'
import { afterAll, beforeEach, expect, it } from 'vitest'
import { startPlatform } from '../testing'

const { platform, url, as, app, client, close } = await startPlatform()
const oauth = app(OauthPromiseClient)
const unknownPhone = '13900009999'

let now: number

// The clock is set after the reset and reads `now` at each call, so later changes to the variable
// take effect at once.
beforeEach(() => {
  platform.reset()
  now = Date.now()
  platform.options.clock = () => now
})
afterAll(close)

async function codeFor(phone: string) {
  await oauth.sendSms(new SendSmsReq().setMobilePhone(phone).setType('wx'))
  return platform.inbox.at(-1)!.code
}

/**
 * Type 1 signs in with an SMS code, type 2 with the operator's confirmation, where the code stays
 * empty.
 */
const signIn = (phone: string, code: string, type = 1) => oauth.authorizePhone(new OAuthPhoneAndCode().setPhone(phone).setVerifyCode(code).setLoginType(type))
const signInWithPassword = (username: string, password: string) => oauth.authorizePwd(new OAuthPassword().setUsername(username).setPassword(password))
const rolesOf = async (accessToken: string) => (await client(`Bearer ${accessToken}`, OauthUserPromiseClient).userRoles(new Empty())).getRoleNameList()

it('signs in every account for which npm start prints a password, by user name or phone number', async () => {
  for (const { phone, userName, password, roles } of platform.accounts.filter(account => account.password)) {
    // Accounts without a user name sign in with their phone number.
    const token = await signInWithPassword(userName || phone, password)
    expect(await rolesOf(token.getAccessToken())).toEqual(roles)
  }
  await expect(signInWithPassword('admin', 'wrong1')).rejects.toMatchObject({ message: '账号或密码错误' })
  // With a wrong client secret, even a call that needs no user is refused, with code 16
  // (unauthenticated).
  await expect(client('basic qelt-app:guess', OauthPromiseClient).findPhoneIsExist(new StringValue())).rejects.toMatchObject({ code: 16 })
})

it('accepts an SMS code only once, within five minutes, and not after five wrong attempts', async () => {
  const code = await codeFor(unknownPhone)
  // A second code for the same number is refused while the first is fresh.
  await expect(codeFor(unknownPhone)).rejects.toMatchObject({ message: '验证码已发送，请稍后再试' })
  const token = await signIn(unknownPhone, code)
  // The first sign-in of an unknown number creates an account that has no password and the role
  // `normal`.
  expect(token.getHasPw()).toBe(0)
  expect(await rolesOf(token.getAccessToken())).toEqual(['normal'])
  await expect(signIn(unknownPhone, code)).rejects.toThrow('验证码错误')

  // The clock has not moved, so a code that was used does not delay the next one.
  const late = await codeFor(unknownPhone)
  // Exactly five minutes is already too late.
  now += 5 * 60 * 1000
  await expect(signIn(unknownPhone, late)).rejects.toThrow('验证码错误')

  const older = await codeFor(unknownPhone)
  // After 50 seconds a new code can be requested although the older one is unused.
  now += 50 * 1000
  const guessed = await codeFor(unknownPhone)
  for (let tries = 0; tries < 5; tries++)
    await expect(signIn(unknownPhone, 'none')).rejects.toThrow('验证码错误')
  // Both codes are less than five minutes old, so they fail for another reason than their age. The
  // right code is tried first, after five wrong attempts.
  for (const invalid of [guessed, older])
    await expect(signIn(unknownPhone, invalid)).rejects.toThrow('验证码错误')
})

it('sets the first password of an account only after a sign-in with an SMS code', async () => {
  const first = (phone: string) => oauth.setPwd(new ResetPwdReq().setPhone(phone).setNewPassword('abc123'))
  const withPassword = platform.accounts.find(account => account.userName === 'test1')!.phone
  const without = platform.accounts.find(account => !account.password)!.phone
  // The first account is refused because it has a password, the second because it has not signed
  // in with an SMS code.
  await expect(first(withPassword)).rejects.toMatchObject({ code: 7 })
  await expect(first(without)).rejects.toMatchObject({ code: 7 })

  await signIn(without, await codeFor(without))
  await first(without)
  await signInWithPassword(without, 'abc123')
  // The SMS sign-in is still recent, but now the account has a password, which closes this way.
  await expect(first(without)).rejects.toMatchObject({ code: 7 })
})

it('signs in without a code only if the mobile operator has just confirmed the number', async () => {
  const { phone } = platform.accounts[1]!
  await expect(signIn(phone, '', 2)).rejects.toMatchObject({ message: '本机号码校验失败' })
  // Plays the operator's part: it confirms the number sent as `openid`, which allows one sign-in.
  const reply = await fetch(`${url}/outside/phone/getPhoneNumber`, { method: 'POST', body: JSON.stringify({ access_token: 'x', openid: phone }) })
  expect(await reply.json()).toEqual({ phoneNumber: phone })
  await signIn(phone, '', 2)
  // The first sign-in has used up the confirmation.
  await expect(signIn(phone, '', 2)).rejects.toMatchObject({ message: '本机号码校验失败' })
})

it('links a WeChat account only to a confirmed phone number', async () => {
  // The type is "2" only if a phone number is given, and empty otherwise.
  const weChat = (phone = '') => oauth.weiXinLogin(new WeiXinLoginRequest().setCode('wx-new').setType(phone && '2').setPhone(phone))
  const { phone: another } = platform.accounts[0]!
  expect((await weChat()).toObject()).toMatchObject({ code: '200', userOpenId: 'wx-new' })
  // Naming somebody's phone number must not sign in a WeChat account that is not linked.
  expect((await weChat(another)).hasToken()).toBe(false)

  // This object is reused: each `setVerifyCode` replaces the code in it. `weiXinRegister` looks up
  // "wx-new", which the sign-ins above have stored.
  const binding = new WeiXinRegisterRequest().setPhone(unknownPhone).setWxCode('wx-new')
  await expect(oauth.weiXinRegister(binding.setVerifyCode('000000'))).rejects.toThrow('验证码错误')
  await oauth.weiXinRegister(binding.setVerifyCode(await codeFor(unknownPhone)))
  expect((await weChat(unknownPhone)).getToken()?.getAccessToken()).toBeTruthy()
  // The account is now linked to `unknownPhone`, so a different number is refused instead of being
  // ignored.
  await expect(weChat(another)).rejects.toMatchObject({ code: 7 })
})

it('rejects an expired token, but issues a new one for its refresh token', async () => {
  const token = await signInWithPassword('test3', platform.accounts[0]!.password)
  // At exactly its lifetime a token is already invalid.
  now += token.getExpiresIn() * 1000
  await expect(rolesOf(token.getAccessToken())).rejects.toMatchObject({ code: 16 })
  // A refresh token is good only for renewal and is not accepted as an access token.
  await expect(rolesOf(token.getRefreshToken())).rejects.toMatchObject({ code: 16 })
  const renewed = await oauth.refreshToken(new StringValue().setValue(token.getRefreshToken()))
  expect(await rolesOf(renewed.getAccessToken())).toEqual(['villagehead'])
})

it('switches roles only for super-administrators', async () => {
  const towns = new StringValue().setValue('towns')
  // The refusal is an ordinary reply with another text, not an error, so the value is compared.
  expect((await as('test4', ZaraPromiseClient).updateUserRole(towns)).getValue()).not.toBe('SUCCEED')
  expect((await as('admin', ZaraPromiseClient).updateUserRole(towns)).getValue()).toBe('SUCCEED')
  // Asks again through a new client, which shows that the new role was stored with the account,
  // next to `mardel`.
  expect((await as('admin', OauthUserPromiseClient).userRoles(new Empty())).getRoleNameList()).toEqual(['mardel', 'towns'])
})
