import { drawnPicture } from '../files'
import { drawings, put, unknownGoods } from './goods-drawings'

function shadow(x: number, y: number, width: number) {
  return `<ellipse cx="${x}" cy="${y}" rx="${width}" ry="${width / 7}" fill="#0002"/>`
}
function standing(drawing: string, x: number, y: number, scale: number) {
  return shadow(x, y, 78 * scale) + put(drawing, x, y - 78 * scale, 0, scale)
}

/** Three scenes: one item close up, three on a table, one in a field. All are centred, because lists crop the edges. */
const scenes: ((drawing: string, hue: number) => string)[] = [
  (drawing, hue) =>
    `<path fill="hsl(${hue} 70% 90%)" d="M0 0h600v500H0z"/><circle cx="300" cy="245" r="205" fill="#fff8"/>${standing(drawing, 300, 400, 1.85)}`,
  (drawing, hue) => `<path fill="hsl(${hue} 45% 93%)" d="M0 0h600v500H0z"/><path fill="#dcb582" d="M0 270h600v230H0z"/>
<path stroke="#c59a62" stroke-width="3" d="M0 272h600M0 335h600M0 415h600"/>
${standing(drawing, 180, 320, 1.1)}${standing(drawing, 420, 320, 1.1)}${standing(drawing, 300, 410, 1.4)}`,
  drawing => `<path fill="#d6eefb" d="M0 0h600v500H0z"/><circle cx="490" cy="110" r="40" fill="#fff4c2"/>
<path fill="#b3d9a2" d="M0 270Q130 150 290 250T600 220V500H0z"/><path fill="#8fc573" d="M0 340Q260 270 600 330V500H0z"/>${standing(drawing, 300, 410, 1.6)}`,
]

const words = Object.entries(drawings).flatMap(([words, drawn]) => words.split(' ').map(word => ({ word, drawn })))

/**
 * Finds the word in the name for which there is a drawing. Of several words, takes the one that ends last, or the
 * longer one if two end at the same place.
 */
function wordOf(name: string) {
  const end = (word: string) => name.lastIndexOf(word) + word.length
  return words
    .filter(({ word }) => name.includes(word))
    .sort((a, b) => end(b.word) - end(a.word) || b.word.length - a.word.length)[0]
}

function svg(width: number, height: number, content: string) {
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${width} ${height}" width="${width}" height="${height}" stroke-linecap="round" stroke-linejoin="round">
<radialGradient id="round" cx=".35" cy=".28" r=".85"><stop stop-color="#fff" stop-opacity=".42"/><stop offset=".45" stop-color="#fff" stop-opacity="0"/>
<stop offset=".55" stop-color="#310" stop-opacity="0"/><stop offset="1" stop-color="#310" stop-opacity=".26"/></radialGradient>
${content}</svg>`
}

/** The file id of a banner that advertises these goods. */
export function advertPicture(name: string, slogan: string, price: string) {
  const [hue, drawing] = wordOf(name)?.drawn ?? unknownGoods
  return drawnPicture(`${name}-广告`, () => {
    const content = `<path fill="hsl(${hue} 70% 90%)" d="M0 0h720v400H0z"/><circle cx="550" cy="200" r="230" fill="#fff8"/>
${standing(drawing, 545, 320, 1.5)}<rect x="40" y="252" width="220" height="64" rx="32" fill="hsl(${hue} 70% 30%)"/>
<g font-family="sans-serif" fill="hsl(${hue} 70% 22%)"><text x="40" y="140" font-size="48" font-weight="700">${name}</text><text x="40" y="200" font-size="30">${slogan} · 农家直供</text>
<text x="150" y="296" font-size="34" font-weight="700" fill="#fff" text-anchor="middle">${price}</text></g>`
    return svg(720, 400, content)
  })
}

/** The file id of a picture of the goods with this name ("沙瓤西红柿 5斤装"), in one of three scenes. */
export function goodsPicture(name: string, variant = 0) {
  const { word, drawn: [hue, drawing] } = wordOf(name) ?? { word: '农产品', drawn: unknownGoods }
  const scene = variant % scenes.length
  return drawnPicture(`${word}-${scene + 1}`, () => svg(600, 500, scenes[scene]!(drawing, hue)))
}
