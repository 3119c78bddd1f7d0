/* eslint-disable no-throw-literal -- pages tell failures apart by their texts and codes */
import type { OAuthAccessToken, WeiXinLoginRespose } from '@proto/oauth'
import type { UserInfo } from '@proto/oauth-user'
import type { CountryFarmerDto, IsPersonMessageRes } from '@proto/zara'
import type { HeldToken, TokenRecord } from './token'
import { stop } from '@kit/data'
import { wechat } from '@kit/device'
import { pages } from '@kit/pages'
import { startAnew } from '@kit/start-anew'
import { storage } from '@kit/storage'
import { settings } from '@packages/tavlo-core-app/settings'
import { OAuthPassword, OAuthPasswordVerifyCode, OAuthPhoneAndCode, WeiXinLoginRequest } from '@proto/oauth'
import { Empty, StringValue } from '@proto/types'
import { defineStore } from 'pinia'
import { oauthClient, oauthUserClient } from '../clients'
import {
  FAILED_PRECONDITION,
  hasCode,
  INVALID_ARGUMENT,
  MsgStatus,
  NOT_FOUND,
  PERMISSION_DENIED,
  serviceText,
  UNAUTHENTICATED,
} from '../msg-status'
import { isOpenToAll, SIGN_IN_PAGE } from '../routes'
import { getToken, setToken } from './token'

export const SIGN_IN_FIRST = '请先登录!'

/** The storage key of the reason why the user has been signed out. */
export const SIGN_OUT_REASON = 'signOutReason'

/** In ms: a token that expires within this time is renewed before it is used. */
const RENEW_BEFORE = 300_000

/** The account, merged with the real-name record and the entry in the villager register. */
export type User = UserInfo.AsObject
  & Partial<Pick<
    IsPersonMessageRes.AsObject,
    'isNull' | 'idCard' | 'unit' | 'bankName' | 'bankCard' | 'tuominIdcard' | 'hasGift'
  >>
  & Partial<Omit<CountryFarmerDto.AsObject, keyof UserInfo.AsObject>>
  & { areaName?: string, gender?: string }

/** A WeChat account that is not bound to an account of the platform yet. */
export interface WxUser { avatar: string, nickName: string, userId: string, wxCode: string }
export type WxResult = 'success' | { code: 200, data: WxUser }

/** The token renewal that is under way, if any. All calls wait for the same one. */
let renewal: Promise<TokenRecord> | undefined

/** The latest attempt to sign in. Cleared when an attempt is successful. */
let lastAttempt: { account: string } | undefined

/** Identifies the sign-in to which a token belongs. A renewed token belongs to the same sign-in as the old one. */
export const signInOf = (token: HeldToken) => token && token.since

export const useUserStore = defineStore('user', {
  state: () => ({
    token: getToken(),
    user: null as User | null,
    /** The area code of the account. It may differ from the area where the user lives. */
    accountArea: '',
    /** Counts the changes to the user's data. The reply to a request sent before the latest change is stale. */
    changes: 0,
    /** Whether the user has agreed to the user agreement and the privacy policy since the app was started. */
    loginChecked: false,
    wxUserInfo: (storage.get('wxUserInfo') || null) as WxUser | null,
  }),

  getters: {
    isAuthenticated: state => !!state.token,
    heldToken: state => (state.token ? state.token.accessToken : ''),
    /**
     * Lists should read this instead of `user.areaCode`: otherwise they would reload from the first page whenever any
     * field of the user changes.
     */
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
    /** Updates the user's data after a write. */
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

    /**
     * Deletes the data of the previous user, then signs the user in with the token in the reply. Restarts the app if
     * the previous user was still signed in.
     */
    enter(reply: OAuthAccessToken | undefined): TokenRecord {
      const token = toTokenRecord(reply)
      lastAttempt = undefined
      storage.clear()
      setToken(token)
      if (this.isAuthenticated)
        void startAnew()
      else
        this.token = token
      return token
    },

    /**
     * Restarts the app if another browser tab has signed out, or signed in another user. If the other tab has only
     * renewed the token, this tab uses the new token too. Reads the storage, because a tab that was frozen has received
     * no event about the change.
     */
    async sameUser() {
      const stored = getToken()
      if (signInOf(stored) !== signInOf(this.token))
        return startAnew()
      if (stored && stored.accessToken !== this.heldToken)
        this.token = stored
    },

    /** Signs in with a password and an image verification code. */
    async login(input: { username: string, password: string, verificationCode: string, verifyId: string }) {
      const request = OAuthPasswordVerifyCode.from({
        username: input.username,
        password: input.password,
        verifyCode: input.verificationCode,
        verifyCodeId: input.verifyId,
      })
      try {
        return this.enter(await oauthClient.authorizePwdVerify(request))
      }
      catch {
        throw 'login'
      }
    },

    async login2(input: { username: string, password: string }) {
      const request = OAuthPassword.from({ username: input.username, password: input.password })
      return this.enter(await replyIfCurrent(input.username, oauthClient.authorizePwd(request)))
    },

    /** Signs in with an SMS code (login type 1) or with a number that the carrier has just verified (2). */
    async loginPhone(input: { phone: string, code?: string, loginType?: number | string }) {
      const request = OAuthPhoneAndCode.from({
        phone: input.phone,
        verifyCode: input.code ?? '',
        loginType: Number(input.loginType) || 1,
      })
      return this.enter(await replyIfCurrent(input.phone, oauthClient.authorizePhone(request)))
    },

    /** Signs in with WeChat in the phone app. Right after binding an account, pass `type: '2'` and the `phone`. */
    async wxAppLogin(input: { type?: string, phone?: string } = {}): Promise<WxResult> {
      const services = await wechat.services().catch(failWx)
      if (!services.includes('weixin'))
        throw { code: 400 }
      const wxCode = await wechat.authorize({ scope: 'snsapi_userinfo', state: 'authorize test' }).catch(failWx)
      const request = WeiXinLoginRequest.from({ code: wxCode, appId: settings.wxAppId })
      if (input.type && input.phone)
        request.setType(input.type).setPhone(input.phone)
      const reply = await replyIfCurrent('weixin', oauthClient.weiXinLogin(request)).catch(failWx)
      const unbound = unboundUser(reply, wxCode)
      if (!unbound) {
        this.enter(reply.getToken())
        return 'success'
      }
      this.SET_WX_USER_INFO(unbound)
      return { code: 200, data: unbound }
    },

    /** Signs in with WeChat in a browser, with the code that WeChat adds to the URL when it sends the user back. */
    async wxH5Login({ code }: { code: string }): Promise<WxResult> {
      const request = WeiXinLoginRequest.from({ code, appId: settings.wxH5Id })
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

    /** Renews the token, once for all calls that need it. If the service refuses the user, they are signed out. */
    refreshToken(): Promise<TokenRecord> {
      const { token } = this
      if (!token)
        return Promise.reject(SIGN_IN_FIRST)

      const renew = async () => {
        try {
          const reply = await oauthClient.refreshToken(StringValue.of(token.refreshToken))
          if (!reply.getAccessToken())
            throw MsgStatus.get(UNAUTHENTICATED)
          const renewed = { ...toTokenRecord(reply), since: token.since }
          // A reply without a refresh token means that the old one stays valid.
          renewed.refreshToken ||= token.refreshToken
          await this.sameUser()
          this.SET_TOKEN(renewed)
          return renewed
        }
        catch (failure) {
          // Only a clear refusal ends the sign-in. After an outage or a service exception the next call tries again.
          if (!hasCode(failure, UNAUTHENTICATED, PERMISSION_DENIED, NOT_FOUND, INVALID_ARGUMENT, FAILED_PRECONDITION))
            throw failure
          // Another tab may have renewed the token at the same moment. Wait until it has the new one, and use that.
          await new Promise(resolve => setTimeout(resolve, 2000))
          await this.sameUser()
          return this.token && this.token.refreshToken !== token.refreshToken ? this.token : this.endSignIn(failure)
        }
      }
      return renewal ??= renew().finally(() => renewal = undefined)
    },

    /**
     * The access token to send with a call. It is renewed first if it expires soon, or if it is the one that a
     * service has `refused`.
     */
    async accessToken(refused?: string): Promise<string> {
      await this.sameUser()
      const { token } = this
      if (!token) {
        this.jumpLogin()
        throw SIGN_IN_FIRST
      }
      // Wait for a renewal that is under way, even if the token has not expired by the phone's clock: the service may
      // have rejected the token.
      const isFresh = !renewal
        && token.accessToken !== refused
        && Date.now() < token.authTime + 1000 * token.expiresIn - RENEW_BEFORE
      return (isFresh ? token : await this.refreshToken()).accessToken
    },

    async userInfo(): Promise<User> {
      const { changes } = this
      const account = (await oauthUserClient.userInfo(new Empty())).toObject()
      if (changes !== this.changes)
        return this.userInfo()
      this.accountArea = account.areaCode
      // Keep the real-name data until they are reloaded. Otherwise the user would appear with the account's name, and
      // as not verified, for a moment.
      const { user } = this
      this.SET_USER({ ...user, ...account, ...user?.isNull && { realName: user.realName, areaCode: user.areaCode } })
      return account
    },

    /** Signs the user out because a service has refused them. The sign-in page then shows the service's text. */
    endSignIn(failure: unknown) {
      return this.resetToken(serviceText(failure, '登录已失效，请重新登录'))
    },

    /**
     * Signs the user out: deletes the stored data and restarts the app. The sign-in page then shows the `reason`,
     * if there is one.
     */
    async resetToken(reason?: string): Promise<never> {
      await this.sameUser()
      storage.clear()
      if (reason)
        storage.set(SIGN_OUT_REASON, reason)
      return startAnew()
    },

    /**
     * Deletes the stored data and opens the sign-in page. Stays on a page that needs no signed-in user, such as the
     * sign-in page itself.
     */
    jumpLogin() {
      storage.clear()
      if (!isOpenToAll(pages.current?.route))
        pages.replace(SIGN_IN_PAGE)
    },
  },
})

/**
 * Waits for the reply to an attempt to sign in. If the user has signed in or tried another account meanwhile, the reply
 * no longer matters: then stops without a message. If they have tried the same account again, a failure no longer
 * matters either, but a success does.
 */
async function replyIfCurrent<Reply>(account: string, sent: Promise<Reply>): Promise<Reply> {
  const own = lastAttempt = { account }
  const reply = await sent.catch(failure => lastAttempt === own ? Promise.reject(failure) : stop())
  return lastAttempt?.account === account ? reply : stop()
}

/** Converts the reply to a sign-in or a renewal to the record that the app stores. */
function toTokenRecord(reply: OAuthAccessToken | undefined): TokenRecord {
  if (!reply?.getAccessToken())
    throw new Error('登录失败，请重试')
  const authTime = Date.now()
  return { ...reply.toObject(), authTime, since: authTime }
}

function failWx(failure: unknown): never {
  throw { code: 500, message: (failure as { message?: string } | undefined)?.message }
}

/** Returns the WeChat user if their account is not bound yet. The service then returns the code "200" and no token. */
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
