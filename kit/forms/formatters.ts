import { isMobile } from './rules'

/*
 * Formatters for what the user types. The same name or number is written in several ways, but the services look for the
 * one in the register. Fields for names and identity numbers have a formatter of their own:
 * `<van-field :formatter="personName">`. Phone numbers and figures are formatted in every field whose `type` or
 * `inputmode` says that it holds one.
 */

/**
 * Converts full-width characters ("１２" becomes "12"). Removes blanks, and the invisible characters that iPhones add to
 * the phone numbers they copy.
 */
const plain = (text: string) => text.normalize('NFKC').replace(/[\s\p{Cf}]/gu, '')

/** "欧 阳。" becomes "欧阳", and "阿依古丽 . 买买提" becomes "阿依古丽·买买提". Names in other scripts keep their blanks and dots. */
export function personName(text: string) {
  return text
    .replace(/[。，！？]/g, '')
    .replace(/(\p{Script=Han})(?:\s*[·•.．‧・･∙⋅])+\s*/gu, '$1·')
    .replace(/(\p{Script=Han})\s+/gu, '$1')
}

/** For fields that also take the numbers of passports or companies, which have other letters. */
export const certificateNumber = (text: string) => plain(text).toUpperCase()

/**
 * "990121 19800101 001x" becomes "99012119800101001X". Keeps the letters of a passport number: a field that takes only
 * identity numbers needs a rule that refuses them.
 */
export const identityNumber = (text: string) => certificateNumber(text).replace(/[^\dA-Z]/g, '')

/** "+86 138-0013-8000" becomes "13800138000". Landline numbers keep their hyphens. */
export function phoneNumber(text: string) {
  const number = plain(text).replace(/^\+86-?/, '')
  const digits = number.replace(/\D/g, '').replace(/^(?:00)?86/, '')
  // Remove the hyphens of an incomplete mobile number too: with them, the rest would exceed the field's `maxlength`.
  return isMobile(digits) || /^1[3-9][\d-]*$/.test(number) ? digits : number
}

/**
 * "１0，000。5" becomes "10000.5". Removes commas only from a whole amount with a decimal point, as it is pasted. On
 * number pads the comma is beside the point, so "2,5" may mean 2.5: it stays, and the field's rules refuse it.
 */
export function figure(text: string) {
  const number = plain(text).replace(/。/g, '.')
  return /^-?[1-9]\d{0,2}(?:,\d{3})+\.\d*$/.test(number) ? number.replace(/,/g, '') : number
}

/** "-2,5元" becomes "-2.5", and "10,000" becomes "10000". For fields that have no rule to refuse other characters. */
export function strictNumber(text: string) {
  return figure(text)
    // A comma that separates no thousands was typed for a decimal point.
    .replace(/,(?!\d{3}(?!\d))/g, '.')
    .replace(/[^\d.-]/g, '')
    .replace(/(?!^)-/g, '')
    // Keep only the first point.
    .replace(/^([^.]*\.)|\./g, '$1')
}

/**
 * Removes invisible characters, and at both ends blanks and the punctuation of voice input. Corrects identity numbers
 * ("x" at the end) and names ("•" between their parts). Names and numbers copied from a table may have blanks: "张 娟"
 * becomes "张娟", but "苹果 红富士" stays.
 */
export function searchTerm(text: string) {
  const term = text.replace(/\p{Cf}/gu, '').replace(/^[\s。，！？]+|[\s。，！？]+$/g, '').replace(/•/g, '·')
  const isSpacedOut = /^(?:\p{Script=Han}\s+)+\p{Script=Han}$|^[\d\s]+x?$/iu.test(term)
  return (isSpacedOut ? term.replace(/\s/g, '') : term).replace(/(\d{17})x/g, '$1X')
}
