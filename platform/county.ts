import { stableId } from './ids'

/** An area's code has 2 digits for a province, 4 for a city, 6 for a county, 9 for a town and 12 for a village. */
export interface Area {
  code: string
  name: string
}

const tree = `
99            Harlu省
9901          Mirran市
990121        Wenlo县
990121100     青禾镇
990121100201  柳湾村
990121100202  东坡村
990121100203  石桥村
990121100204  杏树沟村
990121101     白石镇
990121101201  云溪村
990121101202  上河村
990121101203  枣园村
990121101204  平川村
990121102     松岭镇
990121102201  松林村
990121102202  北沟村
990121102203  大坪村
990121102204  槐树湾村
990121103     沙河镇
990121103201  沙河村
990121103202  新堡村
990121103203  南滩村
990121103204  渠口村
990121200     枫树乡
990121200201  枫树村
990121200202  梨花村
990121200203  后山村
990121200204  清泉村
990121201     金谷乡
990121201201  金谷村
990121201202  西岭村
990121201203  荞麦川村
990121201204  双井村
990122        Tarvin县
990122100     高原镇
990122100201  高原村
990122100202  瓦窑村
990122101     梁家河镇
990122101201  下河村
990123        Orlen县
990123100     草甸镇
990123100201  草甸村
9902          Selva市
990221        Dorin县
990221100     湖滨镇
990221100201  湖滨村
990221100202  芦苇村
990222        Kestel县
9903          Norva市
`

export const areas: Area[] = tree.trim().split('\n').map((line) => {
  const [code, name] = line.split(/\s+/) as [string, string]
  return { code, name }
})

/** The province to which `COUNTY` belongs. */
export const PROVINCE = '99'
/** The county that the app is made for. */
export const COUNTY = '990121'

const levels = [2, 4, 6, 9, 12]
const names = new Map(areas.map(area => [area.code, area.name]))

export const areaName = (code: string) => names.get(code) ?? ''

/** The names from the county down, such as "Wenlo县青禾镇柳湾村". */
export function placeName(code: string) {
  return levels
    .filter(level => level >= 6 && level <= code.length)
    .map(level => areaName(code.slice(0, level)))
    .join('')
}

/** The areas directly below the one with this code. `areasBelow('')` returns the provinces. */
export function areasBelow(code: string) {
  return areas.filter(area =>
    area.code.startsWith(code) && area.code.length === levels.find(level => level > code.length),
  )
}

/** All villages of the app's county. */
export const villages = areas.filter(area => area.code.startsWith(COUNTY) && area.code.length === 12)

/**
 * The pilot villages (试点村). Only they have all kinds of seed data, such as shares in the cooperative. The dictionary
 * "test_village" lists them for the app.
 */
export const pilotVillages = villages.filter(({ code }) =>
  ['01', '02', '03'].includes(code.slice(-2)) && /^99012110[01]/.test(code),
)

export const isPilot = (code: string) => pilotVillages.some(village => village.code === code)

/** The id with which records refer to a village or other area. */
export const villageId = (code: string) => ({ value: stableId('village', code) })

/** The coordinates (GCJ-02) of a village, a few kilometres from its neighbours. */
export function positionOf(code: string) {
  const index = Math.max(villages.findIndex(village => village.code === code), 0)
  return {
    longitude: (110.44 + (index % 5) * 0.031).toFixed(6),
    latitude: (35.45 + Math.floor(index / 5) * 0.027).toFixed(6),
  }
}
