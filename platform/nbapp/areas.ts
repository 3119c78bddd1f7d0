/*
 * Lists the areas below an area code and names an area, and puts the province, county and footer
 * text into the settings on loading.
 */
import { nbAppService } from '@proto/nbapp/service'
import { areaName, areasBelow, COUNTY, PROVINCE } from '../county'
import { serve } from '../serve'
import { setSettings } from '../settings'

setSettings({ provinceCode: PROVINCE, countyCode: COUNTY, rewardRuleFooter: '最终解释权归Harlu省财政厅、省农业农村厅所有' })

export default serve(nbAppService, {
  getArea: ({ areaCode }) => ({
    areaResList: areasBelow(areaCode).map(({ code, name }) => ({ areaCode: code, areaName: name })),
  }),
  // An empty code gives the province's name.
  getAreaName: ({ areaCode }) => ({ areaName: areaName(areaCode || PROVINCE) }),
})
