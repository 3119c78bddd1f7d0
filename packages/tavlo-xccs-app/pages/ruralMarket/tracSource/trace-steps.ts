import type { XccsProductSourceDto } from '@proto/xccs'
import { traceStepText } from '@codes/xccs'
import { check, decimal, required, whenTyped } from '@kit/forms'

export type Trace = XccsProductSourceDto.AsObject

interface Field { label: string, kind: 'number' | 'signed' | 'text' | 'date' | 'mode', unit?: string }

const number = (label: string, unit?: string): Field => ({ label, kind: 'number', unit })
const text = (label: string): Field => ({ label, kind: 'text' })
const date = (label: string): Field => ({ label, kind: 'date' })

const fields = {
  guideMode: { label: '整地方式', kind: 'mode' } as Field,
  ploughDepth: number('耕地深度', 'cm'),
  ploughMu: number('耕地亩数', '亩'),
  borderSurface: number('畦面', 'cm'),
  borderSpacing: number('畦距', 'cm'),
  rowSpacing: number('行距', 'cm'),
  plantSpacing: number('株距', 'cm'),
  sowingDepth: number('播种深度', 'cm'),
  seedingRate: number('亩播深度', 'cm'),
  soilTemperature: { label: '土壤温度', kind: 'signed' } as Field,
  soilMoisture: number('土壤湿度'),
  irrigationWater: number('灌溉用水'),
  irrigationRate: number('灌溉频率'),
  waterAmount: number('用水量', 'L'),
  fertilizerRecord: text('化肥记录'),
  happenTime: date('发生时间'),
  diseaseType: text('病害种类'),
  hazardousPart: text('危害部位'),
  pestSpecies: text('虫害种类'),
  harvestArea: number('采收面积'),
  harvestYield: number('采收产量'),
  chargePerson: text('负责人'),
  startTime: date('开始时间'),
  endTime: date('结束时间'),
}
type Name = keyof typeof fields
/**
 * All fields of a record. An update replaces the whole record, so it must also contain the fields that the step's
 * form does not show.
 */
export const recorded = [...Object.keys(fields) as Name[], 'harmDegree', 'remark', 'images'] as const

/**
 * `asks`: the fields in the step's form. `optional`: fields that may stay empty. `shows`: the fields shown for a stored
 * record, by default `asks`. Every step also has the fields `chargePerson`, `startTime` and `endTime`.
 */
interface Step { asks: Name[], optional?: Name[], shows?: Name[] }

const bed: Name[] = ['ploughDepth', 'ploughMu', 'borderSurface', 'borderSpacing']
const tilling: Step = { asks: ['guideMode', ...bed], shows: bed }
const sowing: Step = { asks: ['rowSpacing', 'plantSpacing', 'sowingDepth', 'seedingRate'] }
const unknown: Step = { asks: [], optional: ['chargePerson'] }

const steps: Record<string, Step> = {
  '01': tilling,
  '02': sowing,
  '03': sowing,
  '04': { asks: ['soilTemperature', 'soilMoisture', 'irrigationWater', 'irrigationRate', 'waterAmount'] },
  '05': tilling,
  '06': { asks: ['fertilizerRecord'] },
  '07': { asks: ['happenTime', 'diseaseType', 'hazardousPart'] },
  '08': {
    asks: ['happenTime', 'diseaseType', 'pestSpecies'],
    optional: ['diseaseType'],
    shows: ['happenTime', 'pestSpecies', 'hazardousPart'],
  },
  '09': { ...unknown, shows: ['harvestArea', 'harvestYield'] },
}
const period: Name[] = ['startTime', 'endTime']

/** Converts the name of a step to its code: "整地" to "01". "-1" for an unknown name. */
export function codeOf(traceType: string) {
  return Object.keys(traceStepText).find(code => traceStepText[code] === traceType) ?? '-1'
}

const formats = {
  number: [whenTyped(decimal())],
  signed: [whenTyped(check(text => /^-?\d+(?:\.\d+)?$/.test(text), '请输入数字'))],
  text: [],
  date: [],
  mode: [],
}

/** The fields of a step's form, without the remark and the pictures. */
export function formOf(code: string) {
  const { asks, optional = [] } = steps[code] ?? unknown
  return [...asks, 'chargePerson' as const, ...period].map((name) => {
    const field = fields[name]
    const isOptional = [...optional, ...period].includes(name)
    const rules = [...isOptional ? [] : [required(`请输入${field.label}`)], ...formats[field.kind]]
    return { name, ...field, rules }
  })
}

/** The values of a record by label, without empty ones and zeros: `{ 用水量: '900L' }`. */
export function factsOf(trace: Trace) {
  const { asks, shows = asks } = steps[codeOf(trace.traceType)] ?? unknown
  return Object.fromEntries([...shows, 'chargePerson' as const, ...period]
    .filter(name => trace[name])
    .map(name => [fields[name].label, `${trace[name]}${fields[name].unit ?? ''}`]))
}
