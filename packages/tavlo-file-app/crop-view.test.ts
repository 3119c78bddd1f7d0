/*
 * Checks the geometry of the crop view: pinching keeps the picture under the fingers, and no
 * gesture uncovers part of the frame.
 */
import { expect, it } from 'vitest'
import { drag, fill } from './crop-view'

const picture = { width: 2000, height: 1500 }
const frame = { width: 300, height: 200 }

it('keeps the same points of the picture under the fingers while they pinch it', () => {
  const before = fill(picture, frame)
  // The distance grows from 100 to 150, so the scale rises from 0.15 to 0.225. That is below the
  // zoom limit and no edge is reached, so no clamping shifts the points.
  const [from, to] = [[{ x: 100, y: 100 }, { x: 200, y: 100 }], [{ x: 80, y: 110 }, { x: 230, y: 110 }]]
  const after = drag(before, from, to, picture, frame)
  for (const finger of [0, 1]) {
    const point = (from[finger]!.x - before.x) / before.scale
    expect(point * after.scale + after.x).toBeCloseTo(to[finger]!.x)
  }
})

it.each([
  ['dragged away', [{ x: 0, y: 0 }], [{ x: 900, y: -900 }]],
  ['pinched very small', [{ x: 0, y: 0 }, { x: 300, y: 0 }], [{ x: 140, y: 0 }, { x: 141, y: 0 }]],
])('keeps the frame filled when the picture is %s', (_, from, to) => {
  const { x, y, scale } = drag(fill(picture, frame), from, to, picture, frame)
  expect(x).toBeLessThanOrEqual(0)
  expect(y).toBeLessThanOrEqual(0)
  // The tolerance allows for floating-point rounding when an edge lies exactly on the frame.
  expect(x + picture.width * scale).toBeGreaterThanOrEqual(frame.width - 1e-9)
  expect(y + picture.height * scale).toBeGreaterThanOrEqual(frame.height - 1e-9)
})
