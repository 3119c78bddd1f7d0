export interface Point { x: number, y: number }
export interface Size { width: number, height: number }

/** The position of the picture's top left corner in the crop frame, and the scale of the picture. */
export interface View extends Point { scale: number }

const maxZoom = 2.5

/** Centres the picture in the frame, just large enough to fill it. */
export function fill(picture: Size, frame: Size): View {
  const scale = fillScale(picture, frame)
  return { scale, x: (frame.width - picture.width * scale) / 2, y: (frame.height - picture.height * scale) / 2 }
}

/**
 * Moves the picture with one finger, or zooms it with two. The frame always stays filled. `from` and `to` are the
 * positions of the fingers.
 */
export function drag(view: View, from: Point[], to: Point[], picture: Size, frame: Size): View {
  const least = fillScale(picture, frame)
  const scale = between(least, view.scale * (spread(to) / spread(from) || 1), least * maxZoom)
  const zoom = scale / view.scale
  const [start, end] = [centre(from), centre(to)]
  return {
    scale,
    x: between(frame.width - picture.width * scale, end.x - (start.x - view.x) * zoom, 0),
    y: between(frame.height - picture.height * scale, end.y - (start.y - view.y) * zoom, 0),
  }
}

function fillScale(picture: Size, frame: Size) {
  return Math.max(frame.width / picture.width, frame.height / picture.height)
}

function between(least: number, value: number, most: number) {
  return Math.max(least, Math.min(value, most))
}

function centre(fingers: Point[]): Point {
  const mean = (side: 'x' | 'y') => fingers.reduce((sum, finger) => sum + finger[side], 0) / fingers.length
  return { x: mean('x'), y: mean('y') }
}

/** The distance between two fingers; 0 if there is only one. */
function spread([one, other = one]: Point[]) {
  return Math.hypot(one!.x - other!.x, one!.y - other!.y)
}
