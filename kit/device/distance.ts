import type { Point } from './gcj02'

const earthRadius = 6378.137

/** The distance on the earth's surface as a text: "350m", "123.4m", "2.3km"; "" if a coordinate is not a number. */
export function distanceText(from: Point, to: Point) {
  const [latitude1, longitude1, latitude2, longitude2] = [from.latitude, from.longitude, to.latitude, to.longitude]
    .map(degrees => Number(degrees) * Math.PI / 180) as [number, number, number, number]
  const chord = Math.sin((latitude1 - latitude2) / 2) ** 2
    + Math.cos(latitude1) * Math.cos(latitude2) * Math.sin((longitude1 - longitude2) / 2) ** 2
  // Round to whole decimetres first: `toFixed` alone would turn 1.45 km into "1.4km".
  const decimetres = Math.round(2 * Math.asin(Math.sqrt(chord)) * earthRadius * 10000)
  if (Number.isNaN(decimetres))
    return ''
  return decimetres < 10000 ? `${decimetres / 10}m` : `${(Math.round(decimetres / 1000) / 10).toFixed(1)}km`
}
