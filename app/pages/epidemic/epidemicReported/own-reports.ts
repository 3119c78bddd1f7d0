import type { YqReportLogDto } from '@proto/plague'

type Log = YqReportLogDto.AsObject

export function newestFirst(logs: Log[]) {
  return [...logs].sort((a, b) => (b.createDate?.seconds ?? 0) - (a.createDate?.seconds ?? 0))
}

/** Joins the rows of each trip into one entry: the trip's last row, with the names of all its people ("C,A,B"). */
export function byTrip(logs: Log[]): Log[] {
  const trips = new Map<string, Log[]>()
  for (const log of logs) {
    const key = log.tripId || log.logId
    trips.set(key, [...trips.get(key) ?? [], log])
  }
  return Array.from(trips.values(), (rows) => {
    const last = rows.pop()!
    return { ...last, personName: [last, ...rows].map(row => row.personName).join(',') }
  })
}
