/*
 * Draws a house as SVG, with colours and scenery derived from `look` by remainders. `drawnPicture`
 * returns the id at once and runs the drawing function only when the picture is requested.
 */
import { drawnPicture } from '../files'

/** Returns the file id of a picture of a house. `look` is a number that chooses the colours. */
export function housePicture(look: number, hasYard: boolean) {
  // `look` must be a whole number from 0 up, or no colour is found. Look 5 takes the second roof
  // and the third wall; the pairs repeat after 12.
  const roof = ['#9c4a35', '#55606e', '#3f6d8c', '#7a5a44'][look % 4]
  const wall = ['#f7f1e3', '#e4b89a', '#ffffff'][look % 3]
  const windows = [62, 112]
    .map(x => `<path fill="#bfe0f5" stroke="${roof}" d="M${x} 54h16v14h-16zM${x + 8} 54v14"/>`)
    .join('')
  const yard = `<path fill="#c98f6b" d="M26 76h58v14H26zM106 76h58v14h-58z"/><path fill="${roof}" d="M24 74h62v3H24zM104 74h62v3h-62z"/>`
  // The title decides the id, so it has to contain everything that changes the drawing. Otherwise
  // different houses would share one picture.
  return drawnPicture(
    `house-${look}-${hasYard}`,
    () => `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 190 100" width="760" height="400">
<path fill="hsl(${195 + look % 5 * 6} 70% 85%)" d="M0 0h190v100H0z"/><path fill="#a9c9a0" d="M0 62Q${30 + look % 7 * 8} 26 100 56t90-8v52H0z"/>
<path fill="#86b36f" d="M0 80h190v20H0z"/><path fill="#7a5a44" d="M${look % 2 ? 30 : 156} 56h4v26h-4z"/><circle cx="${look % 2 ? 32 : 158}" cy="48" r="15" fill="#4f8f55"/>
<path fill="${wall}" d="M54 46h82v36H54z"/><path fill="${roof}" d="M46 47l16-21h66l16 21z"/>${windows}
<path fill="#a63a2b" d="M87 56h16v26H87z"/><path fill="#dcd2bd" d="M87 82h16l8 18H79z"/>${hasYard ? yard : ''}</svg>`,
  )
}
