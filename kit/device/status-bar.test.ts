/*
 * Checks which styles `keepStatusBarReadable` sets for a stack of page layers, listed from top to
 * bottom. Each row builds the layers as elements and lets `elementsFromPoint` return them in that
 * order. It compares the complete list of styles, so an unneeded call fails too.
 */
import { SystemBars } from '@capacitor/core'
import { expect, it, vi } from 'vitest'
import { keepStatusBarReadable } from './status-bar'
import { systemInfo } from './system-info'

// The rest of the module stays real, because `status-bar.ts` takes its style names from it.
// `setStyle` must return a promise, since `.catch` is called on the result.
vi.mock('@capacitor/core', async original => ({ ...await original<object>(), SystemBars: { setStyle: vi.fn(async () => {}) } }))
vi.mock('./system-info')
// `keepStatusBarReadable` checks the page again after a delay. Fake timers keep this check from running during the next test.
vi.useFakeTimers()

const white = 'background-color: rgb(255, 255, 255)'
const clear = 'background-color: rgba(0, 0, 0, 0)'

it.each([
  ['light text over a dark header', 44, [clear, 'background-color: rgb(0, 119, 235)', white], ['DARK']],
  ['dark text over an almost transparent header', 44, ['background-color: rgba(0, 119, 235, 0.2)', white], ['LIGHT']],
  ['light text over a dark gradient', 44, [`${clear}; background-image: linear-gradient(#000, transparent)`, white], ['DARK']],
  ['no change if the status bar has its own background', 0, ['background-color: rgb(0, 119, 235)'], []],
])('status bar: %s', async (_, statusBarHeight, layers, styles) => {
  vi.clearAllMocks()
  vi.mocked(systemInfo, { partial: true }).mockResolvedValue({ statusBarHeight })
  document.body.innerHTML = layers.map(style => `<div style="${style}"></div>`).join('')
  document.elementsFromPoint = () => [...document.body.children]
  await keepStatusBarReadable()
  expect(vi.mocked(SystemBars.setStyle).mock.calls.map(([{ style }]) => style)).toEqual(styles)
})
