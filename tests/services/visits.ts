/*
 * Gives the queries that open three detail pages on existing sample records. They are functions,
 * so the ids are read when a query is needed.
 */
import type { Visits } from '../visits'
import { goods } from '@platform/bmfw/goods'
import { idlePeople } from '@platform/bmfw/idle-people'
import { jobs } from '@platform/bmfw/jobs'

export default {
  '/pages/servicePage/parttimeJob/detailPage': { query: () => ({ id: jobs.all.at(-1)!.workId }) },
  '/pages/servicePage/secondHand/detail': { query: () => ({ id: goods.all.at(-1)!.goodsSupplyId }) },
  '/pages/servicePage/IdleRental/detail': { query: () => ({ id: idlePeople.all[0]!.personId }) },
} satisfies Visits
