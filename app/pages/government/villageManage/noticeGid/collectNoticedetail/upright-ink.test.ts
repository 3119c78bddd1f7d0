import { expect, it } from 'vitest'
import { uprightInk } from './upright-ink'

it('rotates a signature that was written in landscape, and crops it', () => {
  // The coordinates are those of the screen in portrait. There, a line written in landscape runs from top to bottom, and the next line is to the left of it.
  const lines = [[{ x: 200, y: 100 }, { x: 200, y: 160 }], [{ x: 150, y: 100 }]]
  const pen = { dotSize: 0, minWidth: 1, maxWidth: 2, penColor: '#000', velocityFilterWeight: 0.7, compositeOperation: 'source-over' as const }
  const ink = uprightInk(lines.map(points => ({ ...pen, points: points.map(point => ({ ...point, pressure: 0, time: 0 })) })))
  expect(ink).toMatchObject({ width: 84, height: 74 })
  expect(ink.strokes.map(stroke => stroke.points.map(({ x, y }) => [x, y]))).toEqual([[[12, 12], [72, 12]], [[12, 62]]])
})
