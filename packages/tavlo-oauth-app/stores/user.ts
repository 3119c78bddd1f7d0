/* eslint-disable no-throw-literal -- pages tell failures apart by their texts and codes */
import type { OAuthAccessToken, WeiXinLoginRespose } from '@proto/oauth'
import type { UserInfo } from '@proto/oauth-user'
import type { CountryFarmerDto, IsPersonMessageRes } from '@proto/zara'
import type { HeldToken, TokenRecord } from './token'
import { stop } from '@kit/data'
import { wechat } from '@kit/device'
import { logError } from '@kit/log'
import { pages } from '@kit/pages'
import { startAnew } from '@kit/start-anew'
import { storage } from '@kit/storage'
import { settings } from '@packages/tavlo-core-app/settings'
import { OAuthPassword, OAuthPasswordVerifyCode, OAuthPhoneAndCode, WeiXinLoginRequest } from '@proto/oauth'
import { Empty, StringValue } from '@proto/types'
import { defineStore } from 'pinia'
import { oauthClient, oauthUserClient } from '../clients'
import { isOutage } from '../msg-status'
import { isOpenToAll, SIGN_IN_PAGE } from '../routes'
import { getToken, setToken } from './token'

export const SIGN_IN_FIRST = '请先登录!'

/** A token is renewed once less than this much of its life remains. */
const RENEW_BEFORE = 300_000

/** The account, with the real-name record and the register's entry laid over it. */
export type User = UserInfo.AsObject
  & Partial<Pick<IsPersonMessageRes.AsObject, 'isNull' | 'idCard' | 'unit' | 'bankName' | 'bankCard' | 'tuominIdcard' | 'hasGift'>>
  & Partial<Omit<CountryFarmerDto.AsObject, keyof UserInfo.AsObject>>
  & { areaName?: string, gender?: string }

/** A WeChat account that no platform account is bound to yet. */
export interface WxUser { avatar: string, nickName: string, userId: string, wxCode: string }
export type WxResult = 'success' | { code: 200, data: WxUser }

/** One for all calls that wait for it. */
let renewal: Promise<TokenRecord> | undefined

/** The user's last try to sign in, until he is in. */
let latest: { account: string } | undefined

/** Whose token it is: a renewed one is still of the same sign-in. */
export const signInOf = (token: HeldToken) => token && token.since

export const useUserStore = defineStore('user', {
  state: () => ({
    token: getToken(),
    user: null as User | null,
    /** The area that the account names, which may not be where its person lives. */
    accountArea: '',
    /** Counts what has been written about him: what was asked for before is old. */
    changes: 0,
    /** Agreement to the two documents, asked again at each start of the app. */
    loginChecked: false,
    wxUserInfo: (storage.get('wxUserInfo') || null) as WxUser | null,
  }),

  getters: {
    isAuthenticated: state => !!state.token,
    heldToken: state => (state.token ? state.token.accessToken : ''),
    /** By itself: a list that asks for it goes on when the rest of the record changes. */
    areaCode: state => (state.user && state.user.areaCode) || '',
  },

  actions: {
    SET_TOKEN(value: HeldToken) {
      this.token = value
      setToken(value)
    },
    SET_USER(value: User | null) {
      this.user = value
      storage.set('userInfo', value)
    },
    /** Shows what has been written about him. */
    change(fields: Partial<User>) {
      this.changes++
      this.SET_USER({ ...this.user!, ...fields })
    },
    SET_LOGIN_CHECKED(flag: boolean) {
      this.loginChecked = flag
    },
    SET_WX_USER_INFO(record: WxUser | null) {
      this.wxUserInfo = record
      storage.set('wxUserInfo', record)
    },

    /** Begins a sign-in. What the phone knew of the user before him goes. */
    enter(reply: OAuthAccessToken | undefined): TokenRecord {
      const token = received(reply)
      latest = undefined
      storage.clear()
      setToken(token)
      if (this.isAuthenticated)
        void startAnew()
      else
        this.token = token
      return token
    },

    /**
     * Goes on only for the user who is signed in. The storage knows who that is: another tab may have changed it, and one
     * that was frozen has not been told.
     */
    async sameUser() {
      const stored = getToken()
      if (signInOf(stored) !== signInOf(this.token))
        return startAnew()
      if (stored && stored.accessToken !== this.heldToken)
        this.token = stored
    },

    /** With an image verification code. */
    async login(input: { username: string, password: string, verificationCode: string, verifyId: string }) {
      const request = new OAuthPasswordVerifyCode()
        .setUsername(input.username)
        .setPassword(input.password)
        .setVerifyCode(input.verificationCode)
        .setVerifyCodeId(input.verifyId)
      try {
        return this.enter(await oauthClient.authorizePwdVerify(request))
      }
      catch {
        throw 'login'
      }
    },

    async login2(input: { username: string, password: string }) {
      const request = new OAuthPassword().setUsername(input.username).setPassword(input.password)
      return this.enter(await lastTry(input.username, oauthClient.authorizePwd(request)))
    },

    /** By SMS code (login type 1) or with a number that the carrier has just proved (2). */
    async loginPhone(input: { phone: string, code?: string, loginType?: number | string }) {
      const request = new OAuthPhoneAndCode()
        .setPhone(input.phone)
        .setVerifyCode(input.code ?? '')
        .setLoginType(Number(input.loginType) || 1)
      return this.enter(await lastTry(input.phone, oauthClient.authorizePhone(request)))
    },

    /** Inside the app. `type` "2" and `phone` follow right after binding. */
    async wxAppLogin(input: { type?: string, phone?: string } = {}): Promise<WxResult> {
      const services = await wechat.services().catch(failWx)
      if (!services.includes('weixin'))
        throw { code: 400 }
      const wxCode = await wechat.authorize({ scope: 'snsapi_userinfo', state: 'authorize test' }).catch(failWx)
      const request = new WeiXinLoginRequest().setCode(wxCode).setAppId(settings.wxAppId)
      if (input.type && input.phone)
        request.setType(input.type).setPhone(input.phone)
      const reply = await lastTry('weixin', oauthClient.weiXinLogin(request)).catch(failWx)
      const unbound = unboundUser(reply, wxCode)
      if (!unbound) {
        this.enter(reply.getToken())
        return 'success'
      }
      this.SET_WX_USER_INFO(unbound)
      return { code: 200, data: unbound }
    },

    /** With the code that WeChat adds when it sends a web user back. */
    async wxH5Login({ code }: { code: string }): Promise<WxResult> {
      const request = new WeiXinLoginRequest().setCode(code).setAppId(settings.wxH5Id)
      try {
        const reply = await oauthClient.weiXinLoginH(request)
        const unbound = unboundUser(reply, code)
        if (unbound)
          return { code: 200, data: unbound }
        this.enter(reply.getToken())
        return 'success'
      }
      catch (failure) {
        this.jumpLogin()
        return failWx(failure)
      }
    },

    /** Renews the token; all calls that need it share one renewal. When it is refused the sign-in ends. */
    refreshToken(): Promise<TokenRecord> {
      const { token } = this
      if (!token)
        return Promise.reject(SIGN_IN_FIRST)

      const renew = async () => {
        try {
          const renewed = { ...received(await oauthClient.refreshToken(StringValue.of(token.refreshToken))), since: token.since }
          await this.sameUser()
          this.SET_TOKEN(renewed)
          return renewed
        }
        catch (failure) {
          // Without a connection the token stays, and the next call tries again.
          if (isOutage(failure))
            throw failure
          await this.sameUser()
          // Another tab may have renewed it first.
          return this.token && this.token.refreshToken !== token.refreshToken ? this.token : this.resetToken()
        }
      }
      return renewal ??= renew().finally(() => renewal = undefined)
    },

    /** The access token to send with a call, renewed first when it is about to end. */
    async accessToken(): Promise<string> {
      await this.sameUser()
      const { token } = this
      if (!token) {
        this.jumpLogin()
        throw SIGN_IN_FIRST
      }
      // A renewal under way may also tell that the service has refused a token which the phone's clock takes for good.
      const isFresh = !renewal && Date.now() < token.authTime + 1000 * token.expiresIn - RENEW_BEFORE
      return (isFresh ? token : await this.refreshToken()).accessToken
    },

    async userInfo(): Promise<User> {
      const { changes } = this
      try {
        const account = (await oauthUserClient.userInfo(new Empty())).toObject()
        if (changes !== this.changes)
          return this.userInfo()
        this.accountArea = account.areaCode
        // The real-name data stay until they are read anew: else he would count as unknown for a moment, and under the account's name.
        const { user } = this
        this.SET_USER({ ...user, ...account, ...user?.isNull && { realName: user.realName, areaCode: user.areaCode } })
        return account
      }
      catch (e) {
        logError(e)
        throw isOutage(e) ? e : 'userInfo'
      }
    },

    /** The one way out of a sign-in: by the user's own wish, or when the service no longer knows him. */
    async resetToken(): Promise<never> {
      await this.sameUser()
      storage.clear()
      return startAnew()
    },

    /** For who is not signed in: shows the sign-in page, once however many calls ask for it. */
    jumpLogin() {
      storage.clear()
      if (!isOpenToAll(pages.current?.route))
        pages.replace(SIGN_IN_PAGE)
    },
  },
})

/** The reply to a try to sign in. It is nothing to who is in by now, or has asked for another account; nor is its failure once he has tried again. */
async function lastTry<Reply>(account: string, sent: Promise<Reply>): Promise<Reply> {
  const own = latest = { account }
  const reply = await sent.catch(failure => latest === own ? Promise.reject(failure) : stop())
  return latest?.account === account ? reply : stop()
}

/** The reply of every way in, as the app keeps it. */
function received(reply: OAuthAccessToken | undefined): TokenRecord {
  if (!reply?.getAccessToken())
    throw new Error('登录失败，请重试')
  const authTime = Date.now()
  return { ...reply.toObject(), authTime, since: authTime }
}

function failWx(failure: unknown): never {
  throw { code: 500, message: (failure as { message?: string } | undefined)?.message }
}

/** The service answers "200" for a WeChat account that is not bound; then there is no token. */
function unboundUser(reply: WeiXinLoginRespose, wxCode: string): WxUser | undefined {
  if (reply.getCode() !== '200')
    return
  return {
    avatar: reply.getPicUrl(),
    nickName: reply.getUserdto()?.getNickName() ?? '',
    userId: reply.getUserOpenId(),
    wxCode,
  }
}
