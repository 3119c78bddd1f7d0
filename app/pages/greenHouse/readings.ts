/** What a sensor has measured, or the state of an output. */
export interface Reading {
  type: string
  /** The measuring point; its beginning tells the group. */
  monid: string
  devname: string
  devcode: string
  /** With its unit. */
  value: string
  unitname: string
  min: string | number
  max: string | number
  eventlevel: number
  /** Advice for the operator. */
  issure: string
  date: string
}

export const group = { climate: '01_01', soil: ['01_02', '01_03'], output: '02' } as const

export const isReading = (record: unknown): record is Reading => (record as Reading | null)?.type === 'DEVDATA'
export const isOf = ({ monid }: Reading, prefix: string) => String(monid).startsWith(prefix)
export const isAlarm = ({ eventlevel }: Reading) => eventlevel === 1
export const isOn = ({ value }: Reading) => value !== '关'

export const suitable = ({ min, max, unitname }: Reading, dash: string) => `适宜：${min ?? ''}${dash}${max ?? ''}${unitname ?? ''}`

/** How the reading leaves its suitable range; empty when it does not. */
export function warnOf({ value, unitname, min, max }: Reading) {
  const figure = Number(unitname ? String(value).split(unitname)[0] : value)
  if (figure > Number(max))
    return `${figure}>${max}偏高`
  return figure < Number(min) ? `${figure}<${min}偏低` : ''
}
