import type { PointGroup } from 'signature_pad'

/** The white margin around the signature, in px. */
const margin = 12

/**
 * Turns a signature upright and crops it. The user wrote it with the phone in landscape. Unless the screen is in
 * landscape too, the right edge of the screen was at the top.
 * Returns the new strokes, and the width and height of their picture.
 */
export function uprightInk(strokes: PointGroup[], isScreenInLandscape: boolean) {
  const upright = isScreenInLandscape ? strokes : movePoints(strokes, ({ x, y }) => ({ x: y, y: -x }))
  const points = upright.flatMap(stroke => stroke.points)
  const [left, right] = ends(points.map(point => point.x))
  const [top, bottom] = ends(points.map(point => point.y))
  return {
    width: right - left + 2 * margin,
    height: bottom - top + 2 * margin,
    strokes: movePoints(upright, ({ x, y }) => ({ x: x - left + margin, y: y - top + margin })),
  }
}

function movePoints(
  strokes: PointGroup[],
  move: (point: { x: number, y: number }) => { x: number, y: number },
): PointGroup[] {
  return strokes.map(stroke => ({ ...stroke, points: stroke.points.map(point => ({ ...point, ...move(point) })) }))
}

function ends(numbers: number[]) {
  return [Math.min(...numbers), Math.max(...numbers)] as const
}
