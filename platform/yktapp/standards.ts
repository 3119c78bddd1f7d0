/*
 * Answers three queries on the subsidy catalogue by reshaping `items`: grouped by letter, limited
 * to one organisation, or searched by name. Nothing is stored or changed here.
 */
import { yktAppService } from '@proto/yktapp/service'
import { serve } from '../serve'
import { items } from './catalogue'

/** The subsidies are the same in the whole county, so the area in a request is ignored. */
export default serve(yktAppService, {
  // The distinct letters are sorted first and then each collects its items, so the groups come in
  // alphabetical order and none is empty.
  getRebatesInfo: () => ({
    rebatesListBySortResList: [...new Set(items.map(({ letter }) => letter))].sort().map(rebateSort => ({
      rebateSort,
      rebatesInfoResList: items.filter(({ letter }) => letter === rebateSort).map(({ rebateParentName, subItems }) => ({
        rebatesRes: { rebateName: rebateParentName },
        rebateListRes: { rebatesResList: subItems },
      })),
    })),
  }),

  getRebatesInfoByOrgan: ({ organId }) => ({
    rebatesOrganInfoResList: items.filter(item => item.organId === organId).map(({ rebateParentName, subItems }) => ({
      rebatesOrganRes: { rebateName: rebateParentName },
      rebateOrganListRes: { rebatesOrganResList: subItems },
    })),
  }),

  getSearchRebates(req) {
    // After trimming, a blank keyword is falsy and the filter below drops every name. Without that
    // check, `includes('')` would match them all.
    const keyWord = req.keyWord.trim()
    const names = items.flatMap(({ rebateParentName, subItems }) => [
      rebateParentName,
      ...subItems.map(({ rebateName }) => rebateName),
    ])
    return {
      searchRebatesResList: names
        .filter(name => keyWord && name.includes(keyWord))
        .map(rebateName => ({ keyWord, rebateName })),
    }
  },
})
