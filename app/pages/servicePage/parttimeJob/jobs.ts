/*
 * Loads job offers, turns one into short tags, and lets the user phone its author. The public list
 * and the user's own jobs both go through `findJobs`, which sets the page size.
 */
import type { ServiceWorkDto } from '@proto/bmfw'
import { byPhone, whoseJobs, writeCode } from '@codes/bmfw'
import { usePagedList, useWrite } from '@kit/data'
import { callSeler } from '@kit/device'
import { bmfwPromiseClient } from '@packages/tavlo-core-app/clients'
import { ServiceOperation, ServiceWorkReq } from '@proto/bmfw'
import { ok, pageSize } from '../postings'

export type Job = ServiceWorkDto.AsObject

interface Query { type: string, workState?: string, curPage?: number }

const findJobs = (query: Query) => bmfwPromiseClient.findServiceWorkPage(ServiceWorkReq.from({ ...query, pageSize }))
/**
 * `query` is a plain object, fixed when the list is created; only `curPage` changes between
 * requests.
 */
export const useJobs = (query: Query) => usePagedList(curPage => findJobs({ ...query, curPage }))
export const ownJobs = { find: (curPage: number) => findJobs({ type: whoseJobs.own, curPage }), id: 'workId' } as const

/**
 * The service's days may already end in "天", so it is cut off first: "3天" and "3" both give
 * "预计3天". Empty values leave no tag.
 */
export function jobTags({ payType, workDays, workerNum }: Job) {
  return [payType, workDays && `预计${workDays.replace(/天$/, '')}天`, workerNum && `招${workerNum}人`].filter(Boolean)
}

/** Phones the author of a job offer, after the service has recorded that the user contacts them. */
export function useContact() {
  return useWrite(async (job: Job) => {
    const reply = await bmfwPromiseClient.addServiceOperation(
      ServiceOperation.from({ relationId: job.workId, actionType: byPhone }),
    )
    // Throwing keeps this reply from being returned as a result, and gives the case its own
    // message.
    if (Number(reply.getCode()) === writeCode.ownJob)
      throw new Error('这是自己的招聘哦...')
    return reply
  }, { ok, failed: '暂时无法联系，请重试', repeatable: true, then: (_, job) => void callSeler(job.issuePhone) })
}
