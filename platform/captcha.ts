/*
 * Makes four-digit captchas as noisy pictures and checks the answers. The text stays in the table,
 * and the caller gets only the id and picture.
 */
import { randomInt } from 'node:crypto'
import { now } from './clock'
import { freshId } from './ids'
import { png } from './png'
import { table } from './table'

const captchas = table<{ id: string, text: string, end: number }>('captchas')

/** The digits 0 to 9, each as 5 rows of 3 pixels. */
const shapes = [
  '111101101101111',
  '010110010010111',
  '111001111100111',
  '111001111001111',
  '101101111001001',
  '111100111001111',
  '111100111101111',
  '111001010010010',
  '111101111101111',
  '111101111001111',
]

const POINT = 12

function draw(text: string) {
  // The shifts stay below 14 and 20, so a digit of 36 × 60 pixels fits its place of 57 × 80.
  const offsets = Array.from(text, () => [randomInt(14), randomInt(20)])
  return png(230, 80, (x, y) => {
    const place = Math.floor(x / 57)
    // The last two columns (x = 228 and 229) fall in place 4, which has no digit. The sums become
    // NaN and the pixel stays background.
    const [left, top] = offsets[place] ?? []
    const column = Math.floor((x - place * 57 - left!) / POINT)
    const row = Math.floor((y - top!) / POINT)
    const isInDigit = column >= 0 && column < 3 && row >= 0 && row < 5
    const isInk = isInDigit && shapes[Number(text[place])]?.[row * 3 + column] === '1'
    return isInk ? 40 : 200 + randomInt(56)
  })
}

export function newCaptcha() {
  const captcha = captchas.add({ id: freshId(), text: String(randomInt(1000, 10000)), end: now() + 5 * 60 * 1000 })
  return { id: captcha.id, picture: draw(captcha.text) }
}

/** Checks the user's answer. Each captcha can be used only once. */
export function useCaptcha(id: string, text: string) {
  const captcha = captchas.peek(id)
  // Deleted before the check, so a wrong answer uses it up too.
  captchas.delete(id)
  return !!captcha && captcha.text === text.trim() && captcha.end > now()
}
