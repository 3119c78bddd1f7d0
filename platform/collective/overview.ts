import type { CollectiveEconomyDto } from '@proto/collective'
import { collectiveService } from '@proto/collective/service'
import Big from 'big.js'
import { areaName } from '../county'
import { denied } from '../failure'
import { onReset } from '../reset'
import { serve } from '../serve'
import { cooperatives, pilotCooperatives } from './cooperatives'

const firstSummary = 'Wenlo县在青禾镇、白石镇的六个村开展农村集体产权制度改革试点。各村清产核资、确认成员身份，把集体资产折成人口股和劳龄股，成立股份经济合作社，实现资源变资产、资金变股金、农民变股东。'
let summary = firstSummary
onReset(() => summary = firstSummary)

/** Returns the sum of this field and the average per village, in yuan. */
function yuan(rows: CollectiveEconomyDto.AsObject[], field: 'income' | 'villageAssetsIncome') {
  const sum = rows.reduce((sum, row) => sum.plus(row[field]?.value || 0), new Big(0))
  return [sum.toFixed(2), sum.div(rows.length).toFixed(2)]
}

export default serve(collectiveService, {
  findCollectiveIncome() {
    const pilots = pilotCooperatives()
    const [cityIncome, aveCityIncome] = yuan(cooperatives.all, 'income')
    const [cityManageIncome, aveCityManageIncome] = yuan(cooperatives.all, 'villageAssetsIncome')
    const [villageIncome, aveVillageIncome] = yuan(pilots, 'income')
    const [villageManageIncome, aveVillageManageIncome] = yuan(pilots, 'villageAssetsIncome')
    return {
      ...{ cityIncome, aveCityIncome, cityManageIncome, aveCityManageIncome },
      ...{ villageIncome, aveVillageIncome, villageManageIncome, aveVillageManageIncome },
      resultList: pilots.map(row => ({
        villageName: areaName(row.collectiveCode),
        income: row.income?.value,
        manageIncome: row.villageAssetsIncome?.value,
      })),
    }
  },

  /**
   * Returns the introduction to the pilot villages' cooperatives. If `type` is "edit", first replaces this text by the
   * one in the request. Village heads may not replace it, because it is about all pilot villages.
   */
  findVillageSummary(req, { user }) {
    if (req.type === 'edit') {
      user.need('qelt:stock:add')
      if (user.area.length === 12)
        throw denied()
      summary = req.summary
    }
    return { summary }
  },
})
