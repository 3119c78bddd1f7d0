import { expect, it } from 'vitest'
import { brandStyle } from './look'

it.each([
  ['keeps a dark colour', '#1B4FA0', 'rgb(27,79,160)'],
  ['accepts a colour of three digits', '#036', 'rgb(0,51,102)'],
])('%s', (_, color, brand) => {
  expect(brandStyle(color)?.['--brand']).toBe(brand)
})

it('darkens a light colour until text in it is easy to read', () => {
  // #767676 is the lightest grey that is easy to read on white (contrast 4.5). The result must not be much darker.
  const grey = Number(brandStyle('#cccccc')!['--brand'].match(/\d+/)![0])
  expect(grey).toBeLessThanOrEqual(0x76)
  expect(grey).toBeGreaterThan(0x68)
})
