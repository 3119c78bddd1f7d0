/*
 * Answers the account requests of the farm subsidy pages, from the caller's role and portrait to
 * SMS codes, phone number and password. A change of phone number takes two calls in a fixed order:
 * `confirmPhone` checks a code for the current number and notes the time in `confirmations`, then
 * `updatePhone` accepts a new number while that note is recent enough. A refused change comes back
 * as a normal reply with a text, not as an exception.
 */
import { nbAppService } from '@proto/nbapp/service'
import { now } from '../clock'
import { hashPassword, isGoodPassword } from '../passwords'
import { serve } from '../serve'
import { sendCode, useCode } from '../sms'
import { table } from '../table'
import { accounts } from '../users'
import { roleOf } from './access'

/** The portraits that users have chosen on the farm subsidy pages. The rest of the app does not show them. */
const portraits = table<{ userId: string, picUrl: string }>('subsidyPortraits')

/** When each user last confirmed their current phone number with an SMS code. */
const confirmations = table<{ userId: string, date: number }>('phoneConfirmations')
const CONFIRMED_FOR = 10 * 60 * 1000
const WRONG_CODE = '验证码错误或已过期'

function send({ phone }: { phone: string }) {
  sendCode(phone)
  return { result: true }
}

export default serve(nbAppService, {
  getUserRoles: (_, { user }) => ({ roleName: roleOf(user) }),

  getHeadImg: (_, { user }) => ({ picUrl: portraits.peek(user.userId)?.picUrl ?? user.picUrl }),

  changeHeadImg({ fileUrl }, { user }) {
    portraits.delete(user.userId)
    portraits.add({ userId: user.userId, picUrl: fileUrl })
    return { result: true }
  },

  sendSmsNoUser: send,
  sendPhoneSms: send,

  confirmPhone({ oldPhone, phoneYzm }, { user }) {
    // The checks stop at the first refusal, so a code is not tried at all when the phone number
    // isn't the account's own.
    const refusal = (oldPhone !== user.mobilePhone && '该手机号不是当前账号的手机号') || (!useCode(oldPhone, phoneYzm) && WRONG_CODE)
    if (refusal)
      return { isSuccess: false, confirmMessage: refusal }
    confirmations.delete(user.userId)
    confirmations.add({ userId: user.userId, date: now() })
    return { isSuccess: true }
  },

  updatePhone({ oldPhone, newPhone, phoneYzm }, { user }) {
    // Without a confirmation the date counts as 0, which lies far more than ten minutes back, so
    // the change is refused.
    const isConfirmed = oldPhone === user.mobilePhone
      && now() - (confirmations.peek(user.userId)?.date ?? 0) < CONFIRMED_FOR
    const refusal = (!isConfirmed && '请先验证原手机号')
      || (!useCode(newPhone, phoneYzm) && WRONG_CODE)
      || (accounts.all.some(({ mobilePhone }) => mobilePhone === newPhone) && '该手机号已被使用')
    if (refusal)
      return { isSuccess: false, updateMessage: refusal }
    // One confirmation serves for one change: the next one has to start with `confirmPhone` again.
    confirmations.delete(user.userId)
    // A user name that equals the old phone number changes along with it. Any other user name
    // stays.
    accounts.save({
      userId: user.userId,
      mobilePhone: newPhone,
      userName: user.userName === oldPhone ? newPhone : user.userName,
    })
    return { isSuccess: true }
  },

  /** Changes the caller's own password. Ignores the user name in the request. */
  resetPwd({ oldPassword, newPassword }, { user }) {
    const refusal = (user.password !== hashPassword(user.userId, oldPassword) && '旧密码不正确')
      || (!isGoodPassword(newPassword) && '新密码不符合要求')
    if (refusal)
      return { result: false, message: refusal }
    accounts.get(user.userId).password = hashPassword(user.userId, newPassword)
    return { result: true }
  },
})
