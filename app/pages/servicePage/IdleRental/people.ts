/*
 * Loads and updates the people who offer their work. The public list and the user's own posts
 * share `findPeople` and differ only in the filter.
 */
import type { ServicePersonDto } from '@proto/bmfw'
import { ownPostings } from '@codes/bmfw'
import { resendIfLost, usePagedList } from '@kit/data'
import { bmfwPromiseClient } from '@packages/tavlo-core-app/clients'
import { ServicePerson, ServicePersonReq } from '@proto/bmfw'
import { pageSize } from '../postings'

export type Person = ServicePersonDto.AsObject

type Query = Partial<ServicePersonReq.AsObject>

function findPeople(query: Query) {
  return bmfwPromiseClient.findServicePersonPage(ServicePersonReq.from({ ...query, pageSize }))
}
/**
 * `query` is a function, so each page request reads the filter as it is then.
 */
export const usePeople = (query: () => Query) => usePagedList(curPage => findPeople({ ...query(), curPage }))
export const ownPeople = {
  find: (curPage: number) => findPeople({ type: ownPostings, curPage }),
  id: 'personId',
} as const

export function sendState({ personId }: Person, personState: string) {
  return resendIfLost(bmfwPromiseClient.updateServicePerson(ServicePerson.from({ personId, personState })))
}

/**
 * The filter drops empty parts: "a,,b" gives two skills.
 */
export const skillsOf = (skill: string) => skill.split(',').filter(Boolean)
