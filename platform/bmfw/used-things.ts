/*
 * Supplies the sample goods and draws their pictures as SVG, so no image files are needed. A row
 * of `usedThings` names its drawing, and `thingPicture` puts that drawing on a background, in a
 * colour derived from `look`.
 */
import { drawnPicture } from '../files'

/**
 * Draws a tyre and a hub 2.5 times smaller: radius 16 gives a hub of 6.4. Both have their own
 * fill, so the colour of the surrounding group doesn't affect them.
 */
function wheel(x: number, y: number, r: number) {
  return `<circle cx="${x}" cy="${y}" r="${r}" fill="#39424e"/><circle cx="${x}" cy="${y}" r="${r / 2.5}" fill="#dfe4ea"/>`
}

/** SVG drawings of 100 × 100. Shapes without a colour get one from `thingPicture`. */
const drawings = {
  tractor: `<path d="M22 28h26l5 22h28v20H22z"/><path fill="#dff1ff" d="M28 34h15l4 16H28z"/><path fill="none" d="M70 50V34"/>${wheel(33, 68, 16)}${wheel(73, 74, 10)}`,
  sprayer: '<rect x="24" y="34" width="34" height="48" rx="8"/><path fill="#fff" d="M34 26h14v8H34zM32 52h18v14H32z"/><path fill="none" d="M58 74c18 6 10-26 20-48l8 3"/>',
  fridge: '<rect x="31" y="14" width="38" height="70" rx="4"/><path fill="none" d="M31 42h38M38 26v9M38 49v13"/>',
  washer: '<rect x="24" y="20" width="52" height="64" rx="4"/><circle cx="50" cy="58" r="16" fill="#dff1ff"/><path fill="none" d="M24 34h52M31 27h12M66 27h3"/>',
  table: '<path d="M26 36h48l12 12v6H14v-6zM20 54h6v30h-6zM74 54h6v30h-6z"/><path fill="none" d="M14 48h72M26 62h48"/>',
  sofa: '<rect x="20" y="36" width="60" height="30" rx="7"/><path d="M12 54h12v10h52V54h12v24H12z"/><path fill="none" d="M50 36v28M20 78v6M80 78v6"/>',
  tricycle: `<path d="M12 48h42v14h16l4-18 6 22H12z"/><path fill="none" d="m80 74-9-42h-9M54 52h9"/>${wheel(30, 74, 10)}${wheel(80, 74, 10)}`,
  barrow: `<path d="M28 44h56L70 66H38z"/><path fill="none" d="m10 38 18 6M42 66l-4 18"/>${wheel(68, 75, 9)}`,
}

/**
 * The goods table reads these tuples by position and repeats them in turn, so the order of the
 * four values matters.
 */
export const usedThings: [text: string, type: number, price: number, drawing: keyof typeof drawings][] = [
  ['小四轮拖拉机，带旋耕机，地流转出去了用不上', 1, 6800, 'tractor'],
  ['双门冰箱，制冷好，搬进城里住所以转让', 2, 450, 'fridge'],
  ['实木八仙桌，结实不晃', 3, 180, 'table'],
  ['电动三轮车，去年换的电瓶，一次能跑四十里', 4, 1500, 'tricycle'],
  ['背负式电动喷雾器，只用过一季', 1, 65, 'sprayer'],
  ['滚筒洗衣机，八成新，孩子给换了新的', 2, 380, 'washer'],
  ['三人布艺沙发，套子可以拆洗', 3, 260, 'sofa'],
  ['手推车，盖完房剩下的', 5, 48, 'barrow'],
]

/** Returns the file id of a picture of the thing. `look` is a number that chooses the colour. */
export function thingPicture(name: keyof typeof drawings, look: number) {
  // Neighbouring looks lie 67 degrees apart, so the pictures of one posting differ clearly. Look 6
  // gives 402 % 360 = 42.
  const hue = look * 67 % 360
  // The key contains both values that the drawing depends on, so different pictures get different
  // keys.
  return drawnPicture(
    `${name}-${look}`,
    () => `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 100 100" width="600" height="600">
<path fill="hsl(${hue} 30% 93%)" d="M0 0h100v100H0z"/><path fill="hsl(35 25% 80%)" d="M0 80h100v20H0z"/>
<g fill="hsl(${hue} 50% 60%)" stroke="#2b3440" stroke-width="2" stroke-linejoin="round" stroke-linecap="round">${drawings[name]}</g></svg>`,
  )
}
