import type { ServicePersonDto } from '@proto/bmfw'
import { usePagedList } from '@kit/use-paged-list'
import { bmfwPromiseClient } from '@packages/tavlo-core-app/clients'
import { ServicePerson, ServicePersonReq } from '@proto/bmfw'
import { pageSize } from '../postings'

export type Person = ServicePersonDto.AsObject

export function usePeople(query: () => Partial<ServicePersonReq.AsObject>) {
  return usePagedList(curPage => bmfwPromiseClient.findServicePersonPage(ServicePersonReq.from({ ...query(), curPage, pageSize })))
}

export function sendState({ personId }: Person, personState: string) {
  return bmfwPromiseClient.updateServicePerson(ServicePerson.from({ personId, personState }))
}

export const skillsOf = (skill: string) => skill.split(',').filter(Boolean)
