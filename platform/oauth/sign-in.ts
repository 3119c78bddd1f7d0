import type { Account } from '../users'
import { oauthService } from '@proto/oauth/service'
import { useCaptcha } from '../captcha'
import { now } from '../clock'
import { Failure } from '../failure'
import { freshId } from '../ids'
import { useOneTapProof } from '../outside/phone'
import { hashPassword, isGoodPassword } from '../passwords'
import { serve } from '../serve'
import { sendCode, useCode } from '../sms'
import { table } from '../table'
import { issueToken, renewToken } from '../tokens'
import { accounts, newAccount } from '../users'
import { villagers } from '../zara/villagers'

interface WeChatAccount { openId: string, nickName: string, userId: string }

/** The WeChat accounts that have signed in. `userId` is empty until the user links the account to a phone number. */
const weChatAccounts = table<WeChatAccount>('weChatAccounts', () => [
  { openId: 'wx-bound', nickName: '微信用户', userId: accounts.all.find(account => account.userName === 'test4')!.userId },
])

const accesses = table<{ logId: string, date: number, platform: string, model: string }>('accesses')

/** Returns the account of a confirmed phone number, and creates it at the first sign-in. */
function accountOf(phone: string): Account {
  const known = accounts.where({ mobilePhone: phone }).all[0]
  if (known)
    return known
  const villager = villagers.all.find(villager => villager.mobilePhone === phone && !villager.userId)
  const account = accounts.add(
    newAccount(phone, villager && { roles: ['villager'], realName: villager.realName, areaCode: villager.area }),
  )
  if (villager)
    villager.userId = account.userId
  return account
}

function signInWithPassword({ username, password }: { username: string, password: string }) {
  const account = accounts.all.find(account => account.userName === username || account.mobilePhone === username)
  if (!account?.password || account.password !== hashPassword(account.userId, password))
    throw new Failure(16, '账号或密码错误')
  return issueToken(account.userId)
}

/** Simulates WeChat's sign-in. The authorisation code is the account's open id. */
function signInWithWeChat({ code, phone }: { code: string, phone: string }) {
  if (!code)
    throw new Failure(3, '微信授权失败')
  const known = weChatAccounts.peek(code) ?? weChatAccounts.add({ openId: code, nickName: '微信用户', userId: '' })
  if (!known.userId) {
    return {
      code: '200',
      message: '请绑定手机号',
      userOpenId: known.openId,
      userdto: { nickName: known.nickName },
      picUrl: './static/image/portrait.svg',
    }
  }
  // Refuse a phone number that is not the linked user's. Anybody can send any number, so only the WeChat account
  // decides who is signed in.
  if (phone && accounts.get(known.userId).mobilePhone !== phone)
    throw new Failure(7, '该微信账号未绑定此手机号')
  return { token: issueToken(known.userId) }
}

export default serve(oauthService, {
  authorizePwd: signInWithPassword,

  authorizePwdVerify(req) {
    if (!useCaptcha(req.verifyCodeId, req.verifyCode))
      throw new Failure(3, '图形验证码错误')
    return signInWithPassword(req)
  },

  authorizePhone({ phone, verifyCode, loginType }) {
    if (loginType === 2 ? !useOneTapProof(phone) : !useCode(phone, verifyCode))
      throw new Failure(16, loginType === 2 ? '本机号码校验失败' : '验证码错误或已失效')
    const account = accountOf(phone)
    if (loginType !== 2)
      account.codeDate = now()
    return issueToken(account.userId)
  },

  refreshToken: ({ value }) => renewToken(value),

  weiXinLogin: signInWithWeChat,
  weiXinLoginH: signInWithWeChat,

  weiXinRegister({ phone, verifyCode, wxCode }) {
    const weChat = weChatAccounts.get(wxCode)
    if (!useCode(phone, verifyCode))
      throw new Failure(3, '验证码错误或已失效')
    const { userId } = accountOf(phone)
    weChat.userId = userId
    return { token: issueToken(userId), userdto: { userId, mobilePhone: phone } }
  },

  sendSms({ mobilePhone }) {
    sendCode(mobilePhone)
    return '验证码已发送'
  },

  findPhoneIsExist: ({ value }) => accounts.where({ mobilePhone: value }).all.length > 0,

  setPwd({ phone, newPassword }) {
    const account = accounts.where({ mobilePhone: phone }).all[0]
    // Only an account without a password can get one here, within 10 minutes of a sign-in with an SMS code. That
    // sign-in proves that the phone number is the user's.
    if (!account || account.password || now() - account.codeDate > 10 * 60 * 1000)
      throw new Failure(7, '请重新登录后再设置密码')
    if (!isGoodPassword(newPassword))
      throw new Failure(3, '密码由6位数字加字母组成')
    account.password = hashPassword(account.userId, newPassword)
    return '设置成功'
  },

  resetPwd({ phone, newPassword, phoneYzm }) {
    const account = accounts.where({ mobilePhone: phone }).all[0]!
    const refusal = !account
      ? '手机号码暂未注册'
      : !isGoodPassword(newPassword)
          ? '密码由6位数字加字母组成'
          : !useCode(phone, phoneYzm) && '验证码错误或已失效'
    if (refusal)
      return { value: false, resetmessage: refusal }
    account.password = hashPassword(account.userId, newPassword)
    return { value: true }
  },

  insertUserAccessLog({ platform, model }) {
    return accesses.add({ logId: freshId(), date: now(), platform, model }).logId
  },
}, 'app')
