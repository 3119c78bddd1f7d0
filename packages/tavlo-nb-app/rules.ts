import type { FieldRule } from 'vant'
import { bankCard, check, decimal, hasCheckDigit, range, required, whenTyped } from '@kit/forms'
import { settings } from './settings'

export const phoneRules = () => [required('请输入手机号'), check(text => /^1[2-9]\d{9}$/.test(text), '手机号码不正确')]

export const cardRules = () => [required('请填写卡号'), ...bankCard()]

/** For the size of a piece of land in mu (亩). */
export const landRules = () => [required('请输入信息'), whenTyped(decimal('请输入合理信息')), range(0, 10_000, '请输入合理信息')]

export const identityTip = '提示：身份验证后不可更改，且目前只能绑定农信社和Harlu商银行卡，请谨慎操作'

const provinces = /^(?:1[1-5]|2[1-3]|3[1-7]|4[1-6]|5[0-4]|6[1-5]|71|8[1-3]|9[1-7])/
const with18Digits = /^[1-9]\d{5}(?:18|19|[23]\d)\d\d(?:0[1-9]|1[0-2])(?:0[1-9]|[12]\d|3[01])\d{3}[\dX]$/
const with15Digits = /^[1-9]\d{7}(?:0[1-9]|1[0-2])(?:0[1-9]|[12]\d|3[01])\d{3}$/

/** Returns the error message for an invalid identity number, else "". The province in the settings is always valid. */
export function identityFault(text: string) {
  const number = text.toUpperCase()
  if (!with18Digits.test(number) && !with15Digits.test(number))
    return '身份证号格式错误'
  if (!provinces.test(number) && number.slice(0, 2) !== settings.provinceCode)
    return '地址编码错误'
  return number.length === 18 && !hasCheckDigit(number) ? '身份证号码错误' : ''
}

export function identityRules(): FieldRule[] {
  return [required('请填写身份证号'), { validator: (text: string) => !text || identityFault(text) || true }]
}
