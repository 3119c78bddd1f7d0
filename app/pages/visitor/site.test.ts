/*
 * Checks how `scoreText` words a score: an empty one and a zero both count as unrated.
 */
import type { Site } from './site'
import { expect, it } from 'vitest'
import { scoreText } from './site'

it.each([
  ['', '暂无评分'],
  ['0.0', '暂无评分'],
  ['4.666666667', '4.7分'],
  ['5', '5分'],
])('shows the score "%s" as "%s"', (appraiseScore, text) => {
  expect(scoreText({ appraiseScore } as Site)).toBe(text)
})
