/*
 * Supplies queries for travel pages that show one record. `idOf` finds the record by name when the
 * query is called, so the names must exist in the platform's data.
 */
import type { Visits } from '../visits'
import { sites } from '@platform/travel/sites'

const idOf = (travelName: string) => sites.where({ travelName }).all[0]!.travelId!.value

export default {
  '/pages/visitor/travel/detail': { query: () => ({ id: idOf('花海小火车'), mainType: '1' }) },
  '/pages/visitor/travel/moreDetail': { query: () => ({ id: idOf('青禾花海') }) },
  '/pages/visitor/fineSelect/hotalDetail': { query: () => ({ id: idOf('柳湾人家'), order: '1', subType: '2' }) },
} satisfies Visits
