import type { Reading } from './readings'
import { http } from '@kit/http'
import { settings as app } from '@packages/tavlo-core-app/settings'
import { isReading } from './readings'
import { settings } from './settings'

/* Requests to the greenhouse's back end. */

export interface ControlEntry { id: string | number, name: string }
export interface Camera { deviceSerial: string, channelNo: number | string }
export interface Channel extends Camera { addr: string, pic: string, channelName: string }

/** Groups items by key. The groups are in the order in which their keys first occur. */
function groupBy<Item>(items: Item[], keyOf: (item: Item) => string) {
  const groups = new Map<string, Item[]>()
  for (const item of items)
    groups.set(keyOf(item), [...groups.get(keyOf(item)) ?? [], item])
  return groups
}

/** Calls an operation of the back end. Returns `none` without a request if no greenhouse is configured. */
async function ask<Reply extends object>(operation: string, none: Reply): Promise<Reply> {
  if (!settings.greenhouseLayerId)
    return none
  const reply = await http.get(`/greenhouse/${operation}`, {
    query: { layerid: settings.greenhouseLayerId },
    quiet: true,
  })
  if (!reply || typeof reply !== 'object' || Number(reply.code ?? 200) !== 200)
    throw new Error(`${operation}: ${reply?.msg ?? '无法识别的回复'}`)
  return reply
}

/** The latest value of each sensor, and the state of each output, such as "开" for a fan. */
export async function getmonitorData(): Promise<Reading[]> {
  return Object.values(await ask<unknown[]>('getmonitorData', [])).filter(isReading)
}

/**
 * The outputs (fan, pump, lamp). The back end lists two commands for each, such as "风机-关" and "风机-开": they
 * become `off` and `on`.
 */
export async function getControllist() {
  const { data } = await ask('getControllist', { data: [] as ControlEntry[] | null })
  return Array.from(groupBy(data ?? [], entry => entry.name.split('-')[0]!), ([name, [off, on]]) => ({ name, off, on }))
}

/** The cameras. Each one is an array of its channels. */
export async function getCarmeraList() {
  const [first] = await ask<{ data?: Channel[] }[]>('getCarmeraList', [])
  return [...groupBy(first?.data ?? [], channel => channel.deviceSerial).values()] as [Channel, ...Channel[]][]
}

export const previewOf = ({ pic }: Channel) => pic && (app.httpBaseUrl || app.baseUrl) + pic
