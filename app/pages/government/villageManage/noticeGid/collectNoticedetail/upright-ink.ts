import type { PointGroup } from 'signature_pad'

/** White around the ink, in px. */
const margin = 12

/**
 * What was written on a phone held sideways, its right edge on top: turned upright and cut to the ink.
 * Gives the strokes in a picture of the given size.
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
