import type { PointGroup } from 'signature_pad'

/** The white margin around the signature, in px. */
const margin = 12

/**
 * Turns a signature upright and crops it. The user wrote it with the phone in landscape, the right edge of the screen at the top.
 * Returns the new strokes, and the width and height of their picture.
 */
export function uprightInk(strokes: PointGroup[]) {
  const points = strokes.flatMap(stroke => stroke.points)
  const [left, right] = ends(points.map(point => point.x))
  const [top, bottom] = ends(points.map(point => point.y))
  return {
    width: bottom - top + 2 * margin,
    height: right - left + 2 * margin,
    strokes: strokes.map(stroke => ({
      ...stroke,
      points: stroke.points.map(point => ({ ...point, x: point.y - top + margin, y: right - point.x + margin })),
    })),
  }
}

function ends(numbers: number[]) {
  return [Math.min(...numbers), Math.max(...numbers)] as const
}
