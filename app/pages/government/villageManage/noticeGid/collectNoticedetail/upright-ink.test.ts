import { expect, it } from 'vitest'
import { uprightInk } from './upright-ink'

it.each([
  // On a screen in portrait, a line written in landscape runs from top to bottom, and the next line is to the left of it.
  { screen: 'portrait', lines: [[{ x: 200, y: 100 }, { x: 200, y: 160 }], [{ x: 150, y: 100 }]] },
  { screen: 'landscape', lines: [[{ x: 100, y: 200 }, { x: 160, y: 200 }], [{ x: 100, y: 250 }]] },
])('turns a signature upright that was written on a screen in $screen, and crops it', ({ screen, lines }) => {
  const pen = { dotSize: 0, minWidth: 1, maxWidth: 2, penColor: '#000', velocityFilterWeight: 0.7, compositeOperation: 'source-over' as const }
  const ink = uprightInk(lines.map(points => ({ ...pen, points: points.map(point => ({ ...point, pressure: 0, time: 0 })) })), screen === 'landscape')
  expect(ink).toMatchObject({ width: 84, height: 74 })
  expect(ink.strokes.map(stroke => stroke.points.map(({ x, y }) => [x, y]))).toEqual([[[12, 12], [72, 12]], [[12, 62]]])
})
