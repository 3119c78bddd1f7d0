import type { FieldRule } from 'vant'
import { parseDate } from '../date'

/*
 * Validation rules for form fields, each with its usual message. All but `required` accept an empty field.
 * A form validates a field when the user leaves it, and on submit. While the user is typing, it checks only `required`.
 * `<Form check-on-change>` checks all rules while the user is typing.
 */

export function required(message = '此项必填'): FieldRule {
  return {
    required: true,
    message,
    trigger: ['onChange', 'onBlur'],
    formatter: value => typeof value === 'string' ? value.trim() : value,
  }
}

export interface LenientRule extends FieldRule { whenTyped?: true }

/**
 * Skips the rule while the field still has its stored value. Use it for rules that the server does not enforce: an old
 * value that breaks such a rule must not stop the user from saving the form.
 */
export const whenTyped = (rule: FieldRule): LenientRule => ({ ...rule, whenTyped: true })

/** A custom rule. It can also compare two fields: `check(value => value !== other.value, '两次输入相同')`. */
export function check(test: (text: string) => boolean, message: string): FieldRule {
  return { validator: value => value == null || value === '' || test(String(value)), message }
}

export const mobile = (message = '请输入正确的手机号码') => check(isMobile, message)

/** `old` also accepts the old numbers of 15 digits. */
export function idCard(message = '请输入正确的身份证号码', { old = false } = {}) {
  return check(text => isIdCard(text) || (old && isOldIdCard(text)), message)
}

/** Any number, also "-1" or "1e3". */
export const numeric = (message = '请输入数字') => check(text => Number.isFinite(Number(text)), message)

/** An amount of money or a size of land: not negative, at most 2 decimals. */
export const amount = (message = '请输入正确的数字，最多两位小数') => check(text => /^\d+(?:\.\d{1,2})?$/.test(text), message)

export const digits = (message = '请输入数字') => check(text => /^\d+$/.test(text), message)

/** Not negative, with any number of decimals. */
export const decimal = (message = '请输入数字') => check(text => /^\d+(?:\.\d+)?$/.test(text), message)

/** A count of 1 or more. `digits` also accepts 0. */
export const wholeNumber = (message = '请输入大于0的整数') => check(text => /^0*[1-9]\d*$/.test(text), message)

/** Three rules, to spread into a field's `:rules`. They test no check digit, as not every account number has one. */
export function bankCard() {
  return [
    digits('银行卡号必须全为数字'),
    textLength(12, 19, '银行卡号长度必须在12到19之间'),
    check(text => /^(?:1[08]|3[057]|4\d|5[0-68]|6[02589]|8[478]|9[4589])/.test(text), '银行卡号开头6位不符合规范'),
  ]
}

/** `min` and `max` themselves are valid too. */
export function range(min: number, max: number, message = `请输入${min}到${max}之间的数字`) {
  return check(text => Number(text) >= min && Number(text) <= max, message)
}

/** A Chinese name, also with a dot between its parts ("阿依古丽·买买提"). */
export function chinese(message = '请输入中文') {
  return check(text => /^\p{Script=Han}+(?:[·•]\p{Script=Han}+)*$/u.test(text), message)
}

export function textLength(min: number, max: number, message = `请输入${min}到${max}个字`) {
  return check(text => [...text].length >= min && [...text].length <= max, message)
}

export function isMobile(text: string) {
  return /^1[3-9]\d{9}$/.test(text)
}

export function isIdCard(text: string) {
  return /^[1-9]\d{16}[\dX]$/i.test(text) && isPastDay(text.slice(6, 14)) && hasCheckDigit(text)
}

/** Whether the last character of an 18-character ID card number is the right check digit. */
export function hasCheckDigit(text: string) {
  const weights = [7, 9, 10, 5, 8, 4, 2, 1, 6, 3, 7, 9, 10, 5, 8, 4, 2]
  const sum = weights.reduce((sum, weight, at) => sum + weight * Number(text[at]), 0)
  return '10X98765432'[sum % 11] === text[17]!.toUpperCase()
}

function isOldIdCard(text: string) {
  return /^[1-9]\d{14}$/.test(text) && isPastDay(`19${text.slice(6, 12)}`)
}

function isPastDay(digits: string) {
  const day = parseDate(digits.replace(/^(\d{4})(\d\d)(\d\d)$/, '$1-$2-$3'))
  return day != null && day.getTime() <= Date.now()
}
