/** A sensor's measured value, or the state of an output such as a fan. */
export interface Reading {
  type: string
  /** The id of the sensor or output. It starts with a code from `group`: "01_02_03" is a soil sensor. */
  monid: string
  devname: string
  devcode: string
  /** For example "27.7°C", or "开" and "关" for an output. */
  value: string
  unitname: string
  min: string | number
  max: string | number
  eventlevel: number
  /** Advice on what to do about an alarm. */
  issure: string
  date: string
}

export const group = { climate: '01_01', soil: ['01_02', '01_03'], output: '02' } as const

export const isReading = (record: unknown): record is Reading => (record as Reading | null)?.type === 'DEVDATA'
export const isOf = ({ monid }: Reading, prefix: string) => String(monid).startsWith(prefix)
export const isAlarm = ({ eventlevel }: Reading) => eventlevel === 1
export const isOn = ({ value }: Reading) => value !== '关'

export function suitable({ min, max, unitname }: Reading, dash: string) {
  return `适宜：${min ?? ''}${dash}${max ?? ''}${unitname ?? ''}`
}

/** Returns a warning such as "2910>1500偏高" if the reading is outside of its suitable range, else an empty text. */
export function warnOf({ value, unitname, min, max }: Reading) {
  const figure = Number(unitname ? String(value).split(unitname)[0] : value)
  if (figure > Number(max))
    return `${figure}>${max}偏高`
  return figure < Number(min) ? `${figure}<${min}偏低` : ''
}
