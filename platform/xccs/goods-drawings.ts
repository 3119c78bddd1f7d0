// SVG drawings of farm goods. Each stands on the line y = 80 and reaches about 100 at most to each side of the origin.

const green = '#4c9a3f'
/**
 * Shared by the calyx, the pepper and the pod as well as by entries of the table below, so a
 * change here shows in all of them.
 */
const darkGreen = '#2f7436'
const wood = '#7a5230'

/**
 * Returns SVG text, as the other helpers do, so a drawing is built by joining strings. SVG paints
 * in that order: what comes later in the string covers what comes before it, and swapping two
 * parts of a sum changes which one is in front.
 */
const flat = (d: string, color: string) => `<path d="${d}" fill="${color}"/>`
/** A shape with light and shade, from the gradient "round" in goods-pictures.ts. */
const body = (d: string, color: string) => flat(d, color) + flat(d, 'url(#round)')
/**
 * SVG fills a path with black unless told otherwise, so without fill="none" an open curve would
 * become a black area. The width is in the units of the drawing and grows or shrinks with the
 * scale given to put.
 */
function line(d: string, color: string, width = 3) {
  return `<path d="${d}" fill="none" stroke="${color}" stroke-width="${width}"/>`
}
/**
 * Gives path data rather than an ellipse element, so that flat and body can take it like any other
 * outline. It starts at the leftmost point and goes round in two half arcs, because an arc that
 * ends where it starts draws nothing. ellipse(0, 0, 3.6, 2) starts at -3.6 0, runs 7.2 to the
 * right and 7.2 back.
 */
function ellipse(x: number, y: number, rx: number, ry = rx) {
  return `M${x - rx} ${y}a${rx} ${ry} 0 1 0 ${2 * rx} 0a${rx} ${ry} 0 1 0 ${-2 * rx} 0z`
}
/**
 * The gradient in body is measured on the box around the path, so the light spot at the upper left
 * fits balls of different sizes. With a single radius the ball is a circle.
 */
const ball = (color: string, x: number, y: number, rx: number, ry = rx) => body(ellipse(x, y, rx, ry), color)
/**
 * Commas separate the places, and a space or a minus sign separates x from y: '30 30,-6-50'
 * becomes M30 30h.1M-6-50h.1. Each stroke is only 0.1 long, and the round line caps set on the svg
 * element in goods-pictures.ts turn it into a dot of diameter size.
 */
function dots(places: string, color: string, size = 4) {
  return line(places.split(',').map(place => `M${place}h.1`).join(''), color, size)
}
/**
 * The transforms work from right to left: the drawing is scaled, then turned around its own
 * origin, then moved, so x and y are neither scaled nor turned. A positive turn is clockwise,
 * since y grows downwards. A leaf with its tip at 0 -62, scaled by 0.8 and turned by 65, has its
 * tip about 45 to the right of and 21 above the place given.
 */
export function put(drawing: string, x: number, y: number, turn = 0, scale = 1) {
  return `<g transform="translate(${x} ${y})rotate(${turn})scale(${scale})">${drawing}</g>`
}

/** A leaf that points upwards from the origin. */
const leaf = (color = green) => body('M0 0C-24-14-22-44 0-62 22-44 24-14 0 0z', color) + line('M0-2v-46', '#fff6', 2)
/**
 * The copies share one base point, and a later turn covers an earlier one. That is why root lists
 * the upright leaf last, in front of the two at its sides.
 */
function fan(drawing: string, x: number, y: number, turns: number[], scale = 1) {
  return turns.map(turn => put(drawing, x, y, turn, scale)).join('')
}
/**
 * Here y is the point where the stalk leaves the fruit. The wood ends 30 above it, and the leaf
 * grows from 12 above it, leaning to the right.
 */
const stalk = (y: number) => line(`M0 ${y}q-2-18 8-30`, wood, 6) + put(leaf(), 4, y - 12, 65, 0.8)
/**
 * The squeeze to 60% of the height lies outside the turns of the fan, so it flattens the whole
 * star of leaves as if seen at a slant. The stem is outside that group and keeps its full height;
 * it comes last, to stand in front of the leaves.
 */
function calyx(y: number, scale = 0.5) {
  return `<g transform="translate(0 ${y})scale(1 .6)">${fan(leaf(darkGreen), 0, 0, [-100, -150, 150, 100, 40, -40], scale)}</g>${line(`M0 ${y}q0-12 6-18`, darkGreen, 6)}`
}

/** A pile of small things. The lowest row is at y = 0. */
function pile(thing: string, step: number, across: number, rise = 0.62) {
  // With across = 5 the rows hold 2, 3, 4 and 5 things, 14 in all. The top row has two things, not
  // one, which leaves the pile blunt. With across = 1 the loop doesn't run and the result is
  // empty.
  let drawing = ''
  // Runs from the top row down, so that each lower row is painted later and lies in front of the
  // one above it.
  for (let row = across - 2; row >= 0; row--) {
    // Each row has one thing fewer than the row below it, which moves its things half a step
    // sideways, over the gaps.
    for (let place = 0; place < across - row; place++) {
      // Centres the row on x = 0: five things with a step of 33 stand at -66, -33, 0, 33 and 66.
      // The turn is between -45 and 44 degrees and looks irregular, but it depends only on row and
      // place, so the same call gives the same text. The lowest row starts with -45, -4, 37, -12
      // and 29.
      drawing += put(
        thing,
        (place - (across - row - 1) / 2) * step,
        -row * step * rise,
        (row * 67 + place * 41) % 90 - 45,
      )
    }
  }
  return drawing
}

/**
 * The content comes first so that the front of the bowl hides its lower edge. The rim is at y = 4
 * and reaches 92 to each side, so a pile with its lowest row at y = 0 seems to sink in. Nothing is
 * clipped: wider content would stick out over the rim. The foot ends at y = 80.
 */
function bowl(content: string) {
  return content
    + body('M-92 4H92C90 44 66 66 38 72v8h-76v-8C-66 66-90 44-92 4z', '#f8fafc')
    + line('M-88 20H88M-76 44q19-14 38 0t38 0 38 0 38 0', '#3f72b5', 4)
}
/**
 * The heap is one shaded shape, and the 90 specks on it are flat, so light and shade belong to the
 * heap and not to single grains. The low rise of 0.38 keeps the specks inside its outline: the top
 * row is at about -50, while the heap reaches -58.
 */
function grain(color: string, speck: string) {
  return bowl(body('M-86 6Q-30-62 0-58 30-62 86 6z', color) + pile(flat(ellipse(0, 0, 3.6, 2), speck), 12, 13, 0.38))
}
/**
 * Each bean is 22 wide but the step is 19, so neighbours overlap and little background shows
 * between them. The lowest row reaches 76 + 11 = 87 to each side, just inside the rim of the bowl.
 */
const beans = (color: string) => bowl(pile(ball(color, 0, 0, 11, 8.5) + line('M-3-2h6', '#fffb', 2), 19, 9, 0.48))
/**
 * Ends at y = 56, not at 80, because nest decides how deep the egg lies.
 */
const egg = (color: string) => body('M0-52C30-52 44-4 44 16a44 40 0 0 1-88 0C-44-4-30-52 0-52z', color)
/**
 * The middle egg is painted first and higher up, so the two outer eggs stand in front of it. The
 * straw comes after the eggs and hides their lower ends, and its own lower edge is at y = 80.
 */
function nest(one: string) {
  return put(one, 0, -14)
    + put(one, -42, 8, -20)
    + put(one, 42, 8, 22)
    + body('M-95 24Q0 60 95 24 84 80 0 80T-95 24z', '#d9a850')
    + line('M-92 30Q-20 70 70 50M-76 56Q10 74 94 30M-60 44Q0 82 66 64M-98 22l30 22M98 20 70 44', '#a87528')
}
/**
 * The width is half the breadth at the shoulders, where the leaves begin; the leaves are painted
 * first so that the root covers their lower ends. The root is drawn upright with its tip at y =
 * 104, too low for the ground line. The turn of 48 degrees and the move by 8 bring the tip to
 * about -77 78, just above y = 80.
 */
function root(color: string, width: number) {
  return put(fan(leaf(), 0, -46, [-32, 32, 0], 0.95)
    + body(`M${-width}-36Q0-66 ${width}-36 ${width + 4} 20 0 104 ${-width - 4} 20 ${-width}-36z`, color)
    + line('M-22-16h16M6 8h16M-16 32h13M0 58h9', '#0003'), 0, 8, 48)
}
/**
 * The pale shape underneath is about 12 wider at the left and right than the meat on top of it,
 * and what remains visible is the rim of fat. The streaks and the bone have to follow the meat, or
 * it would cover them.
 */
function steak(meat: string) {
  return body('M-90 10C-96-44-30-62 20-52S98-20 92 24C86 66 40 58 6 72-40 90-86 64-90 10z', '#fbe9dc')
    + body('M-78 8C-82-34-28-50 18-41S85-16 80 20C74 52 36 46 2 59-36 74-75 52-78 8z', meat)
    + line('M-34 4Q0-10 14-38M-30 12Q10 30 66 10M-44 22q-4 22 8 40M30-14l26-8M-4 40l18-8', '#fbe9dcbb')
    + ball('#fff8ee', -42, 8, 16)
}
/**
 * The bottle is 84 wide and the label 68, so glass shows on both sides of it. The label is centred
 * at y = 36 and covers 14 to 58, below the shoulders. The strip of light comes last, to lie over
 * the glass.
 */
function bottle(color: string, label: string) {
  return body('M-13-76h26v30C13-26 42-26 42 4v64q0 12-12 12h-60q-12 0-12-12V4C-42-26-13-26-13-46z', color)
    + body('M-17-94h34v22h-34z', '#c8352e') + tag(label, 36) + line('M-30 4q0-14 10-22', '#fff8', 4)
}

/**
 * Here y is the middle of the label. SVG places text by its baseline, so the text is set 9 lower
 * to look centred at font size 26. Two Chinese characters take about 52 of the 68 units; a third
 * would run over the edges.
 */
function tag(text: string, y: number) {
  return `${flat(`M-34 ${y - 22}h68v44h-68z`, '#fff8e6')}<text y="${y + 9}" fill="#8a3b12" font-family="serif" font-size="26" font-weight="bold" text-anchor="middle">${text}</text>`
}

/**
 * This drawing and the ones below it are built once, while the module loads, so constants such as
 * ball and body must be defined above them. It is centred on the origin because pile turns each
 * thing around that point.
 */
const jujube = ball('#a8271c', 0, 0, 15, 22) + line('M-5-12q-3 12 0 24M5-10q3 10 0 20', '#5c100a88', 2)
/**
 * Two round ends joined by curves that bend inwards to form the waist. It stands upright, 68 high;
 * the entry for peanuts turns it by 70 before piling, so with the turns of pile it lies between 25
 * and 114 degrees.
 */
const peanut = body('M-13-20a13 14 0 0 1 26 0Q7 0 14 20a14 14 0 0 1-28 0Q-7 0-13-20z', '#e2bd84')
  + line('M-5-28Q0 0-6 28M5-28Q1 0 6 28', '#b88b4c', 1.5)
/**
 * At 64 wide it is slightly broader than the step of 60 in its pile, so neighbours touch.
 */
const walnut = ball('#c4955a', 0, 0, 32, 35)
  + line('M0-36v72M-12-24q-12 8-2 16t-6 14 8 18M12-24q12 8 2 16t6 14-8 18', '#7d5426', 2.5)
/**
 * The order matters: the stem, then the pale underside, then the cap, which hides the upper part
 * of the underside and leaves a strip below its edge. The stem ends at about y = 73, so the small
 * copy, scaled by 0.55 and placed at y = 40, ends close to 80.
 */
const mushroom = body('M-16 0h32l8 66q-24 14-48 0z', '#f3e6cf')
  + ball('#e0c9a4', 0, 2, 70, 14)
  + body('M-74 0C-72-72 72-72 74 0Q0 10-74 0z', '#82502f')
  + line('M-20-40 18-18M18-42-18-16', '#f3e6cf', 6)
/**
 * Only the fruit takes the colour; the cap and the stem are the same on both peppers. The tip lies
 * to the lower left of the stem, so the turn given to put also decides which way the pepper bends.
 */
function pepper(color: string) {
  return body('M-14-56Q4-68 18-52C32 0 10 60-52 84-14 40-20-10-14-56z', color)
    + body('M-17-52Q0-80 21-50 2-58-17-52z', darkGreen)
    + line('M2-64q0-18 14-24', darkGreen, 6)
}
/**
 * The bone is longer than the meat painted over it, so both its ends stick out. The entry for ribs
 * stacks three of these from top to bottom, each in front of the one before.
 */
const rib = line('M-80 0H80', '#f4e7d2', 16)
  + body('M-62-20Q0-30 60-20 70 0 60 20 0 28-62 20-72 0-62-20z', '#d8605a')
  + line('M-54-8Q0-16 52-6M-46 10q40 4 80 0', '#fbe0d4')
/**
 * Almost as long as a drawing may be high, and drawn upright. The entry for beans spreads four
 * pods by deriving height and turn from x: at -30 the turn is 34 degrees, at 24 it is 52.
 */
const pod = body('M-8-84Q22 0-4 88-16 40-10 0-8-40-8-84z', '#69b043') + line('M-8-84l-3-10', darkGreen, 4)

/**
 * The drawing for each kind of goods, with the hue of its background. The keys are words that the name of the goods may
 * contain. If a name contains several of these words, the last one in the name counts: "苹果梨" is a pear.
 */
export const drawings: Record<string, [hue: number, drawing: string]> = {
  '西红柿 番茄': [10, ball('#e93b2a', 0, 14, 76, 66) + calyx(-42, 0.7)],
  '黄瓜': [
    95,
    put(
      body('M-18-84Q4-104 20-80 40 0 16 92-2 108-16 88 0 0-18-84z', '#3d8f3a')
      + line('M0-80Q20 0 0 88', '#9bd06c')
      + dots('-6-50,16-34,0-10,20 16,-2 40,12 62', '#d6efb0')
      + fan(leaf('#ffd43b'), 0, -94, [-70, -20, 30, 80], 0.3),
      0,
      14,
      52,
    ),
  ],
  '茄子': [
    280,
    put(
      body('M-20-56H20C22-10 48 10 46 52 42 104-46 104-46 50-46 14-22-10-20-56z', '#62308a')
      + body('M-28-34Q-26-72 0-72T28-34L12-46 0-26-12-46z', green)
      + line('M0-70q0-14 8-20', green, 9),
      0,
      0,
      38,
    ),
  ],
  '辣椒': [20, put(pepper('#3f9c35'), -26, 4, -22) + put(pepper('#dc2a22'), 34, 2, 8)],
  '青椒': [
    100,
    ball('#2f8f35', -34, 14, 36, 62)
    + ball('#2f8f35', 34, 14, 36, 62)
    + ball('#43a840', 0, 18, 38, 62)
    + line('M0-42q-2-24 16-32', darkGreen, 11),
  ],
  '白菜': [
    85,
    put(
      ball('#5ba844', -30, -34, 36, 50)
      + ball('#5ba844', 30, -34, 36, 50)
      + ball('#9ccf5c', 0, -40, 42, 52)
      + body('M-56-14Q-34 4-22-24-10-14 0-44 10-14 22-24 34 4 56-14C58 50 34 80 0 80S-58 50-56-14z', '#f4f8e2')
      + line('M-10 76Q-34 30-28-50M10 76Q34 30 28-50M0-40v-34', '#d6e6b0'),
      0,
      0,
      14,
    ),
  ],
  '菠菜 青菜 油菜 韭菜 芹菜': [
    120,
    fan(line('M0 0v-70', '#8cc462', 6) + put(leaf(darkGreen), 0, -52, 0, 1.55), 0, 68, [-36, 36, -18, 18])
    + put(line('M0 0v-70', '#8cc462', 6) + put(leaf(), 0, -52, 0, 1.65), 0, 68)
    + line('M0 66v12', '#d6607a', 11)
    + line('M-12 48h24', '#d9a850', 7),
  ],
  '生菜 甘蓝 包菜': [
    90,
    ball('#58a83e', -44, 16, 46, 56)
    + ball('#58a83e', 44, 16, 46, 56)
    + ball('#b4dd74', 0, 2, 62, 64)
    + body('M-66-14Q20-4 26 76-66 90-66-14z', '#86c452')
    + body('M66-10Q-14 6-20 78 66 88 66-10z', '#98d060')
    + line('M6 74Q36 48 52 8M30 50l24-6M-30 62Q-44 40-50 10', '#ecf8d0'),
  ],
  '西兰花 菜花': [
    130,
    body('M-16 80Q-10 30-44 0H44Q10 30 18 80z', '#a4cf6e')
    + [[-30, -46], [28, -48], [-58, -12], [58, -12], [-20, -8], [22, -10]]
      .map(([x, y]) => ball('#357f3b', x!, y!, 34) + put(dots('-12-10,6-16,14 2,-4 6,-18 8', '#7cbb62', 5), x!, y!))
      .join(''),
  ],
  '胡萝卜': [30, root('#f2801e', 25)],
  '萝卜': [150, root('#f6f6ea', 36)],
  '土豆 马铃薯': [
    40,
    body('M-84 24C-90-30-30-50 20-44S92-6 84 36 30 82-14 80-80 62-84 24z', '#d6aa62')
    + line('M-46 0l8-3M10-16l8 2M44 30l7-3M-14 44l8 2', '#8f6730', 4)
    + dots('-56 36,-10 12,54 0,20 58', '#b5863f'),
  ],
  '红薯 地瓜': [
    345,
    body('M-96 20C-50-60 50-66 96-26 60 40-30 66-96 20z', '#b04a58')
    + line('M-40 0l4 12M6-26l4 12M44-14l2 10', '#70253288')
    + ball('#a13f4e', 34, 44, 40, 36)
    + flat(ellipse(32, 44, 34, 31), '#ffb23e'),
  ],
  '南瓜': [
    35,
    line('M0-36q-4-26 14-34', darkGreen, 13)
    + ball('#e67612', -50, 18, 42, 56)
    + ball('#e67612', 50, 18, 42, 56)
    + ball('#f28a1c', -24, 20, 36, 59)
    + ball('#f28a1c', 24, 20, 36, 59)
    + ball('#f99d2a', 0, 21, 26, 59),
  ],
  '玉米': [
    52,
    put(
      ball('#ffd23c', 0, -8, 32, 84)
      + line(
        'M0-90V70M-14-80Q-24 0-14 60M14-80Q24 0 14 60M-16-72h32M-24-56h48M-28-40h56M-30-24h60M-31-8h62M-30 8h60M-28 24h56',
        '#dc9f14',
        2,
      )
      + body('M4 88C-50 70-40 10-56-30-10 0 14 40 4 88z', green)
      + body('M-4 88C50 70 40 10 56-20 14 4-14 40-4 88z', '#74b84c'),
      0,
      0,
      26,
    ),
  ],
  '蒜': [
    265,
    body('M-8-74H8C10-24 72-20 72 32 72 70 30 80 0 80S-72 70-72 32C-72-20-10-24-8-74z', '#faf4ee')
    + line('M-3-46C-8-10-56 20-28 76M3-46C8-10 56 20 28 76M0-30V78', '#c9a9c4'),
  ],
  '洋葱': [
    315,
    line('M0-56-8-88M2-56 14-84', green, 6)
    + body('M0-68C16-32 72-32 72 20 72 62 34 80 0 80S-72 62-72 20C-72-32-16-32 0-68z', '#a8407a')
    + line('M0-56C-20-20-70 20-26 74M0-56C20-20 70 20 26 74M0-56Q-14 20 0 78', '#e9a9ce', 2),
  ],
  '菇 木耳': [32, put(mushroom, -20, 2, -10) + put(mushroom, 52, 40, 16, 0.55)],
  '豆角 四季豆': [105, [-30, -12, 6, 24].map(x => put(pod, x, 8 + x / 3, 44 + x / 3)).join('')],
  '苹果': [
    355,
    body('M0-40C40-70 80-36 74 12 68 60 34 90 0 76-34 90-68 60-74 12-80-36-40-70 0-40z', '#de2f34')
    + line('M-50-14q6-18 22-20', '#fff7', 6)
    + stalk(-38),
  ],
  '梨': [
    65,
    body('M0-60C30-60 26-26 48 2 82 48 44 80 0 80S-82 48-48 2C-26-26-30-60 0-60z', '#e3d04c')
    + dots('-24 30,10 12,30 44,-4 56,4-24', '#b39a2a')
    + stalk(-58),
  ],
  '桃': [
    350,
    body('M4-62C30-42 76-34 74 20 72 64 30 84 0 76-30 84-72 64-74 20-76-34-24-40 4-62z', '#ff9088')
    + line('M4-58Q-34 6-2 74', '#e0585c')
    + fan(leaf(), 0, 74, [-82, 82], 1.15),
  ],
  '杏': [
    38,
    ball('#fbab2e', 0, 16, 66, 64)
    + line('M0-46Q-32 14-6 78', '#e07f1c')
    + flat(ellipse(30, 14, 24, 34), '#f2643c33')
    + stalk(-44),
  ],
  '葡萄': [
    275,
    put(leaf(), 0, -56, -70, 1.1)
    + stalk(-56)
    + put(pile(ball('#74409c', 0, 0, 20), 32, 5, 0.85), 0, -38, 180)
    + ball('#74409c', 0, 62, 19),
  ],
  '西瓜': [
    140,
    ball('#4ba446', -14, -2, 76, 68)
    + line('M-14-68V64M-32-66Q-76 0-32 62M4-66Q48 0 4 62M-58-56Q-104 0-58 52', '#1f6330', 8)
    + put(
      flat('M-62 0a62 56 0 0 0 124 0z', darkGreen)
      + flat('M-57 0a57 50 0 0 0 114 0z', '#eaf6d0')
      + flat('M-51 0a51 44 0 0 0 102 0z', '#f2484c')
      + dots('-28 12,-10 26,12 26,28 12,0 10', '#33201c', 6),
      32,
      24,
      -12,
    ),
  ],
  '草莓': [
    348,
    body('M0-46C50-62 76-30 60 10 44 50 18 80 0 80S-44 50-60 10C-76-30-50-62 0-46z', '#e82e40')
    + dots('-40-8,-14-2,14-2,40-8,-28 22,0 24,28 22,-13 46,13 46,0 64', '#ffe9a0', 5)
    + calyx(-44, 0.8),
  ],
  '橙 橘 柑': [28, ball('#fb8c14', 0, 12, 70, 68) + dots('30 30,44 14,42 42,22 50,52 28', '#d86c08', 3) + stalk(-50)],
  '樱桃': [
    340,
    line('M-42 10Q-30-44 14-76 20-30 42 16', green, 5)
    + put(leaf(), 14, -74, 90)
    + ball('#b9142c', -42, 38, 40)
    + ball('#d41e34', 40, 42, 38),
  ],
  '枣': [15, bowl(pile(jujube, 33, 5))],
  '核桃': [36, put(pile(walnut, 60, 3, 0.8), 0, 46) + put(walnut, 0, -44, 20)],
  '花生': [42, bowl(put(pile(put(peanut, 0, 0, 70), 36, 4, 0.55), 0, -4))],
  '小米': [48, grain('#f7c634', '#d99e12')],
  '米': [195, grain('#fffdf4', '#ddd5bd')],
  '面 粉': [
    40,
    body('M-50-50H50C66-10 76 50 66 80H-66C-76 50-66-10-50-50z', '#e6cfa4')
    + body('M-52-54Q0-112 52-54z', '#fff')
    + line('M-54-50H54', '#cdb07c', 16)
    + tag('面粉', 22),
  ],
  '粉条': [
    200,
    [-24, -16, -8, 0, 8, 16, 24]
      .map(y => line(`M-88 ${34 + y * 1.7}Q0 ${14 - y * 0.3} 88 ${-14 + y * 1.7}`, y % 16 ? '#c7b594' : '#e2d5b8', 9))
      .join('') + line('M-6-8 8 34', '#c8352e', 13),
  ],
  '黄豆': [50, beans('#ecc867')],
  '红豆 杂粮': [5, beans('#96302c')],
  '绿豆': [90, beans('#64923a')],
  '蛋': [38, nest(egg('#ecb887'))],
  '鸭蛋 鹅蛋': [180, nest(egg('#d3ebe0'))],
  '鹌鹑蛋': [45, nest(put(egg('#f1e6d0') + dots('-16-22,18-4,-20 18,8 26,6-34', '#6d4c30', 13), 0, 6, 0, 0.8))],
  '肉': [
    355,
    put(
      body('M-84-20-44-50H88L56-20z', '#f6cdb4')
      + body('M56-20 88-50V34L56 70z', '#d8746e')
      + body('M-84-20H56V70H-84z', '#e8837c')
      + line('M-78-10H50M-78 20q32-8 64 0t64 0M-78 48q32 6 64 0t64 0', '#fff1e6', 11),
      0,
      6,
    ),
  ],
  '牛肉 牛腩': [8, steak('#b92f34')],
  '羊肉 羊腿': [
    20,
    put(
      line('M30 0H84', '#f4e7d2', 18)
      + ball('#f4e7d2', 90, -9, 12)
      + ball('#f4e7d2', 90, 9, 12)
      + body('M-64-52C-10-60 20-24 48-14V14C20 24-10 60-64 52z', '#e7a18e')
      + ball('#fbe9dc', -64, 0, 28, 52)
      + ball('#cc4648', -64, 0, 22, 44)
      + ball('#fff8ee', -64, 0, 7, 11),
      0,
      10,
      -22,
    ),
  ],
  '排骨': [12, [-32, 8, 48].map(y => put(rib, y / 5, y, -10)).join('')],
  '鸡': [
    30,
    line('M-12 50v28h14M16 50v28h14', '#e8a020', 5)
    + fan(leaf('#6b3a1e'), -52, 4, [-55, -30, -8], 1.1)
    + ball('#d93a2e', 42, -74, 9)
    + ball('#d93a2e', 56, -74, 9)
    + flat('M68-56 92-46 68-38z', '#f6b62c')
    + body('M-70-10Q-10 6 22-44a26 26 0 0 1 50 0C84 20 50 60 0 60S-68 24-70-10z', '#d48438')
    + body('M-36 12Q0 0 32 12C26 50-24 48-36 12z', '#a85a24')
    + ball('#d93a2e', 68, -30, 6, 10)
    + dots('56-52', '#221a14', 7),
  ],
  '鱼': [
    200,
    flat('M-50 14-94-24Q-82 14-94 52zM-24-20Q0-62 36-28zM-6 48 0 74 26 52z', '#d8763c')
    + body('M-62 14C-20-50 66-44 94 16 66 70-20 72-62 14z', '#92a8ae')
    + line(
      'M50-20Q34 16 50 48M20-14q-14 12 0 24-14 12 0 26M-4-12q-14 12 0 22-14 12 0 24M-26 2q-12 12 0 24',
      '#5d777f',
    )
    + dots('68 6', '#fff', 15)
    + dots('69 6', '#221a14', 8),
  ],
  '蜜': [
    46,
    body('M-42-48H42Q64-34 64-6V58Q64 80 42 80H-42Q-64 80-64 58V-6Q-64-34-42-48z', '#f2a516')
    + body('M-46-74H46L58-38Q0-50-58-38z', '#c8352e')
    + line('M-48-54H48', '#f6e2b4', 4)
    + tag('蜂蜜', 22)
    + line('M-50-6v50', '#fff7', 5),
  ],
  '茶': [
    125,
    line('M-20-34q-14-16 0-28t0-24M14-34q-14-16 0-28t0-24', '#fff', 5)
    + ball('#eef3f0', 0, 68, 90, 12)
    + line('M60 2c40-6 34 42-12 42', '#f8fafc', 10)
    + body('M-66-14H66C66 40 40 68 0 68S-66 40-66-14z', '#f8fafc')
    + flat(ellipse(0, -14, 66, 14), '#dfe8e2')
    + flat(ellipse(0, -12, 58, 10), '#b6c44a')
    + fan(leaf(), 0, 50, [-35, 30], 0.65),
  ],
  '油': [44, bottle('#d99a1c', '香油')],
  '醋': [24, bottle('#54301c', '陈醋')],
}

/** The drawing for names that contain none of the words in `drawings`. */
export const unknownGoods: [hue: number, drawing: string] = [
  80,
  line('M-64 4C-64-112 64-112 64 4', '#a87528', 9)
  + fan(leaf(), 22, 10, [0, 30], 1.2)
  + ball('#e93b2a', -34, -6, 30)
  + ball('#fbab2e', 14, 0, 26)
  + body('M-84 4H84L64 80H-64z', '#d9a850')
  + line('M-84 6H84M-76 32H76M-70 56H70M-42 6l8 72M0 6v72M42 6l-8 72', '#a87528', 4),
]
