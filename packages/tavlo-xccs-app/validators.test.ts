/*
 * Runs the two form validators on typed texts, with a mock as the callback that receives the
 * verdict.
 */
import { expect, it, vi } from 'vitest'
import { validateNum, validateUnit } from './validators'

const validators = { validateNum, validateUnit }

it.each([
  ['validateUnit', '袋', true],
  ['validateUnit', '公斤', false],
  ['validateNum', '0', true],
  ['validateNum', '-0.5', false],
  ['validateNum', 'abc', false],
] as const)('%s accepts "%s": %s', (name, value, isValid) => {
  const callback = vi.fn()
  validators[name]({}, value, callback)
  // A valid value gives one call without arguments. Comparing the whole list of calls also proves
  // that the callback ran exactly once.
  expect(callback.mock.calls).toEqual([isValid ? [] : [expect.any(Error)]])
})
