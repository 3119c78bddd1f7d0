/**
 * Shifts a point, given in degrees, by an offset that polynomials and sine waves compute from its
 * position relative to 105° E, 35° N. The offset comes out in metres and is divided by the length
 * of a degree at that latitude.
 */
export interface Point { latitude: number, longitude: number }

const axis = 6378245
const eccentricity = 0.006693421622965943

/** Converts GPS coordinates (WGS-84) to GCJ-02, which maps in China use. Outside of China both are the same. */
export function toGcj02({ latitude, longitude }: Point): Point {
  if (longitude < 72.004 || longitude > 137.8347 || latitude < 0.8293 || latitude > 55.8271)
    return { latitude, longitude }
  const x = longitude - 105
  const y = latitude - 35
  const radians = latitude / 180 * Math.PI
  const curve = 1 - eccentricity * Math.sin(radians) ** 2
  const north = -100 + 2 * x + 3 * y + 0.2 * y * y + 0.1 * x * y + 0.2 * Math.sqrt(Math.abs(x))
    + waves(x, 20, 6, 20, 2) + waves(y, 20, 1, 40, 1 / 3) + waves(y, 160, 1 / 12, 320, 1 / 30)
  const east = 300 + x + 2 * y + 0.1 * x * x + 0.1 * x * y + 0.1 * Math.sqrt(Math.abs(x))
    + waves(x, 20, 6, 20, 2) + waves(x, 20, 1, 40, 1 / 3) + waves(x, 150, 1 / 12, 300, 1 / 30)
  // North-south uses the ellipsoid's meridian radius; east-west uses the radius across it, shrunk
  // by the cosine of the latitude.
  return {
    latitude: latitude + north * 180 / (axis * (1 - eccentricity) / (curve * Math.sqrt(curve)) * Math.PI),
    longitude: longitude + east * 180 / (axis / Math.sqrt(curve) * Math.cos(radians) * Math.PI),
  }
}

/**
 * A wave of speed s repeats after 2 / s degrees: speed 6 after a third of a degree, speed 1/30
 * after 60.
 */
function waves(value: number, size1: number, speed1: number, size2: number, speed2: number) {
  return (size1 * Math.sin(speed1 * value * Math.PI) + size2 * Math.sin(speed2 * value * Math.PI)) * 2 / 3
}
