/*
 * Draws the pictures of the travel guide as SVG text. Small helpers return pieces of markup, and
 * the functions in `scenes` join them from back to front, because a later piece covers an earlier
 * one. One random generator passes through all pieces of a drawing, so the order of calls decides
 * which piece gets which number. `drawScene` seeds that generator from the title, and `scenePath`
 * hands the drawing over as a function together with a name.
 */
import { drawnPicture } from '../files'
import { randomFrom } from '../random'

/* Drawings of 600 × 400 that replace the photographs of the travel guide. */

type Random = ReturnType<typeof randomFrom>

/**
 * Calls `draw` with 0 to `count` - 1 in order and joins the results. A `draw` that returns ''
 * leaves a gap, as in the fence of `courtyard`.
 */
function times(count: number, draw: (index: number) => string) {
  return Array.from({ length: count }, (_, index) => draw(index)).join('')
}
const shape = (fill: string, d: string) => `<path fill="${fill}" d="${d}"/>`
const dot = (fill: string, x: number, y: number, r: number) => `<circle fill="${fill}" cx="${x}" cy="${y}" r="${r}"/>`
/**
 * The origin of `parts` lands on (x, y), and only the parts are scaled, not the position. Trees
 * and houses stand on y = 0 and grow towards negative y, so `y` is the ground they stand on. A
 * pine 62 high becomes about 87 high at scale 1.4.
 */
function placed(x: number, y: number, scale: number, parts: string) {
  return `<g transform="translate(${x} ${y}) scale(${scale})">${parts}</g>`
}

const skies = [['#4aa3f0', '#dff3ff'], ['#6db8f2', '#fff3d6'], ['#f59f76', '#ffeec2'], ['#58bfe0', '#eefbf3']]

function sky({ pick, between }: Random) {
  const [high, low] = pick(skies)
  const cloud = '<path fill="#fff" opacity=".85" d="M0 0a16 16 0 0 1 8-30 26 26 0 0 1 48-8 20 20 0 0 1 20 38z"/>'
  const colors = `<stop stop-color="${high}"/><stop offset="1" stop-color="${low}"/>`
  // The gradient runs downwards and reaches the low colour at 70 % of the height, which is y =
  // 280. Below that the colour stays the same. `shape` refers to it by its id, so a drawing should
  // contain one sky.
  const gradient = `<linearGradient id="sky" x2="0" y2=".7">${colors}</linearGradient>`
  return gradient
    + shape('url(#sky)', 'M0 0h600v400H0z')
    + dot('#fff6cf', between(130, 470), between(70, 100), 32)
    + times(3, index => placed(index * 200 + between(0, 110), between(60, 125), between(6, 11) / 10, cloud))
}

/**
 * Each of the five steps of 140 draws a summit in its first 50 units and a valley at 100, so the
 * line always runs to the right. It starts at -40 and ends at 4 * 140 + 100 = 660, which keeps
 * both ends outside the picture. With foot 230 and height 120, summits lie between y = 170 and y =
 * 110.
 */
function peaks({ between }: Random, fill: string, foot: number, height: number) {
  return shape(
    fill,
    `M-40 400V${foot}${times(5, index => `L${index * 140 + between(0, 50)} ${foot - between(height / 2, height)}L${index * 140 + 100} ${foot - between(0, 25)}`)}V400z`,
  )
}

/**
 * `T` mirrors the first control point at (320, y - 4). A control point at (160, y - 40) is
 * followed by one at (480, y + 32), so the ridge rises on the left and dips on the right. The area
 * is filled down to the lower edge and hides whatever was drawn there before.
 */
function hill({ between }: Random, fill: string, y: number) {
  return shape(
    fill,
    `M0 ${y}Q${between(100, 220)} ${y - between(25, 50)} 320 ${y - 4}T600 ${y - between(5, 30)}V400H0z`,
  )
}
function distance(random: Random) {
  return sky(random) + peaks(random, '#9cc3dc', 230, 120) + peaks(random, '#6ea9b3', 260, 90)
}

const pine = shape('#6b4a2b', 'M-3 0h6v-14h-6z') + shape('#1f7a55', 'M-22-10 0-44 22-10zM-16-32 0-62 16-32z')
function tree(crown: string) {
  return shape('#6b4a2b', 'M-4 0h8l-1-36h-6z')
    + dot(crown, -16, -40, 18)
    + dot(crown, 16, -40, 18)
    + dot(crown, 0, -56, 22)
}
const lantern = `${shape('#f5c542', 'M-1-16h2v44h-2z')}<ellipse fill="#e23b2e" rx="12" ry="13"/>`
const house = shape('#fff8ea', 'M-60 0v-56h120V0z')
  + shape('#4a5563', 'M-78-52q18-6 26-36h104q8 30 26 36z')
  + shape('#9a4a24', 'M-12 0v-40h24V0z')
  + shape('#f5c66b', 'M-48-38h22v20h-22zM26-38h22v20H26z')
  + placed(-62, -40, 0.55, lantern)
  + placed(62, -40, 0.55, lantern)
const storey = shape('#c8452f', 'M-44 0v-40h88V0z') + shape('#ffdf9a', 'M-9 0v-22a9 9 0 0 1 18 0V0z')
  + shape('#39434f', 'M-76-40q26 0 38-22h76q12 22 38 22-6 8-20 8H-56q-14 0-20-8z')

/**
 * Spreads the copies evenly over the width of 600 and then shifts each a little. Four copies start
 * at x = 30, 180, 330 and 480, plus up to 40 to the right and up to 18 down.
 */
function row({ between }: Random, count: number, y: number, scale: number, parts: string) {
  return times(count, index =>
    placed(Math.round((index + 0.2) * 600 / count) + between(0, 40), y + between(0, 18), scale, parts))
}

const scenes = {
  mountain: (random: Random) =>
    sky(random)
    + peaks(random, '#a9c8e6', 220, 150)
    + peaks(random, '#5f9bb5', 280, 160)
    + hill(random, '#4aa172', 310)
    + row(random, 9, 305, 0.8, pine) + hill(random, '#2f8a5b', 370) + row(random, 5, 385, 1.4, pine),

  flowers(random: Random) {
    const { pick, between } = random
    const colors = pick([
      ['#f06aa0', '#ffd23f', '#a874e0'],
      ['#ffd23f', '#ffb020', '#f6e05e'],
      ['#f0567a', '#ff9fbd', '#ffd23f'],
    ])
    // The four bands start at y = 290, 322, 354 and 386, each covering the lower part of the one
    // before. The fourth takes the first colour again, since 3 % 3 is 0.
    return distance(random) + hill(random, '#6dbb63', 255) + row(random, 4, 240, 0.6, tree('#3b9457'))
      + times(4, band => hill(random, colors[band % 3]!, 290 + band * 32))
      + times(70, () => dot(pick(['#fff', '#fff3b0', '#ffd9e8']), between(0, 600), between(292, 400), between(2, 5)))
  },

  lake(random: Random) {
    const { between } = random
    const boat = shape('#8a4b26', 'M-50-8h100L34 10h-68z')
      + shape('#fff', 'M2-14v-66q34 26 36 66z')
      + shape('#ffd23f', 'M-4-14v-50q-22 20-28 50z')
    return distance(random)
      + hill(random, '#4aa172', 262)
      + row(random, 8, 246, 0.6, pine)
      + shape('#45aee0', 'M0 268h600v132H0z')
      + times(14, () => shape('#b9e6fa', `M${between(0, 560)} ${between(280, 395)}h${between(24, 70)}v3h-40z`))
      + placed(between(230, 370), 335, 1.2, boat)
  },

  // The storeys stand at 0, -50, -96, -138 and -176 and shrink by 0.13 each, down to 0.48. The
  // steps get smaller with the storeys, and each storey is painted over the roof below it.
  temple: (random: Random) => distance(random) + hill(random, '#5aae6e', 320)
    + placed(300, 335, 1, times(5, floor => placed(0, -floor * (52 - floor * 2), 1 - floor * 0.13, storey)))
    + hill(random, '#3b9457', 372) + placed(130, 375, 1.7, tree('#e9a23b')) + placed(470, 380, 1.9, pine),

  orchard(random: Random) {
    const crown = random.pick(['#ffb3cb', '#ffd0dd', '#f2a33c'])
    return distance(random)
      + hill(random, '#8ccb6c', 280)
      + row(random, 7, 275, 0.8, tree(crown))
      + hill(random, '#62b45c', 345)
      + row(random, 4, 365, 1.7, tree(crown))
  },

  train(random: Random) {
    const car = (fill: string) => shape(fill, 'M0 0v-56h90V0z')
      + shape('#fff', 'M10-46h28v22H10zM52-46h28v22H52z')
      + dot('#39434f', 20, 2, 10)
      + dot('#39434f', 70, 2, 10)
    // The large wheel is centred at -2 with radius 14, the wheels of the cars at 2 with radius 10.
    // Both reach 12 below the origin, so at y = 322 all wheels end at 334, on the rail that covers
    // 332 to 339.
    const engine = shape('#e23b2e', 'M0 0v-72h42v30h26v-24h16v24h12V0z')
      + shape('#fff', 'M9-62h24v22H9z')
      + dot('#39434f', 22, -2, 14)
      + dot('#39434f', 74, 2, 10)
      + dot('#fff', 70, -84, 10)
      + dot('#fff', 50, -104, 14)
    return distance(random)
      + hill(random, '#7cc464', 280)
      + row(random, 6, 262, 0.7, tree('#3b9457'))
      + shape('#6b5a48', 'M0 332h600v7H0z')
      + times(3, index => placed(110 + index * 100, 322, 1, car(index % 2 ? '#ffc233' : '#1f8fe0')))
      + placed(410, 322, 1, engine)
      + hill(random, '#ffd23f', 385)
  },

  // Posts 6 to 11 are left out. The fence therefore stops at x = 202 and resumes at 404, which
  // leaves room for the path, 210 to 390 wide at the lower edge.
  courtyard: (random: Random) =>
    distance(random)
    + hill(random, '#7cc464', 285)
    + placed(random.between(90, 130), 290, 0.8, house)
    + placed(485, 320, 1.8, tree(random.pick(['#3b9457', '#ffb3cb', '#e9a23b'])))
    + shape('#ecd9ad', 'M280 320h40l70 80H210z') + placed(300, 325, 1.6, house)
    + times(18, post =>
      post > 5 && post < 12
        ? ''
        : shape('#a9743f', `M${post * 34 + 6} 400v-44l6-8 6 8v44zM${post * 34 - 4} 366h36v6h-36z`)),

  dish({ pick, between }: Random) {
    // The first colour fills the plate, the others are for the pieces on it.
    const [sauce, ...bits] = pick([
      ['#b5481f', '#e0782f', '#7d2f14'],
      ['#f0b64a', '#e8503a', '#ffe07a'],
      ['#f3dfae', '#fff8e6', '#d98a3d'],
      ['#5c9e45', '#8fcf62', '#e8503a'],
    ])
    const bowl = (fill: string) => dot('#fff', 0, 0, 54) + dot(fill, 0, 0, 42)
    // Pieces lie at most 68 from the centre in both directions, so about 96 along the diagonal.
    // With the largest radius of 21 they reach 117 and stay inside the sauce, whose radius is 118.
    return shape(pick(['#c98b4e', '#a8402f', '#35617f']), 'M0 0h600v400H0z')
      + times(5, plank => shape('#0002', `M0 ${plank * 84 + 30}h600v3H0z`))
      + placed(80, 90, 1, bowl('#8fcf62'))
      + placed(530, 320, 1, bowl('#f5c66b'))
      + dot('#0003', 306, 210, 160)
      + dot('#fff', 300, 200, 160)
      + dot('#2b6cb0', 300, 200, 146)
      + dot('#fff', 300, 200, 141)
      + dot(sauce, 300, 200, 118)
      + times(26, () => dot(pick(bits), between(232, 368), between(132, 268), between(12, 21)))
      + times(16, () => dot('#2f9e4f', between(240, 360), between(140, 260), 5))
      + shape('#4a2a14', 'M500 20h7l-20 230h-4zM522 22h7l-28 229h-4z')
  },

  room: ({ pick }: Random) =>
    shape(pick(['#f7ead2', '#e6f0ea']), 'M0 0h600v400H0z')
    + shape('#c98b4e', 'M0 320h600v80H0z')
    + shape('#8a4b26', 'M205 40h190v130H205z')
    + shape('#bfe4fb', 'M215 50h170v110H215z')
    + shape('#5aae6e', 'm215 160 50-60 40 40 30-30 50 50z')
    + shape('#8a4b26', 'M140 200h320v150H140z')
    + shape('#fff', 'M165 222h120v40H165zM315 222h120v40H315z')
    + shape(pick(['#d9483b', '#2b6cb0']), 'M140 265h320l30 100H110z')
    + placed(110, 110, 1.8, lantern)
    + placed(490, 110, 1.8, lantern),
}

export type Scene = keyof typeof scenes

export function drawScene(scene: Scene, title: string) {
  // `| 0` applies to the whole sum and keeps it a 32-bit integer, which may be negative. The title
  // "A" gives 7 * 31 + 65 = 282. The spread splits by code point, so a character outside the basic
  // plane counts once.
  const seed = [...title].reduce((sum, letter) => sum * 31 + letter.codePointAt(0)! | 0, 7)
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 600 400">${scenes[scene](randomFrom(seed))}</svg>`
}

/** Returns the path of a picture of this scene. Different titles give different pictures. */
export function scenePath(scene: Scene, title: string) {
  // The path begins with a slash, so a prefix can be put directly before it, as the texts in
  // sites.ts do.
  return `/${drawnPicture(`旅游 ${title}`, () => drawScene(scene, title))}`
}
