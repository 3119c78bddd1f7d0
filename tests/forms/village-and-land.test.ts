/*
 * Runs the shared checks of `testForms` on four government forms: two edit a village, two edit a
 * parcel. Each entry gives the user, the route, a way to fill in the form, the button that sends
 * it, the service method behind it and the message that confirms success.
 */
import { villageId } from '@platform/county'
import { parcels } from '@platform/zara/land'
import { choose, fill } from '../app'
import { testForms } from '../form-troubles'

const village = '990121100201'
const profile = '/pages/government/villageManage/profile'
/**
 * Returns a function, so `parcels.all[0]` is read when the route is asked for and not while the
 * test file loads.
 */
const parcel = (name: string) => () => `/pages/government/totality/landProfile/landQuery/${name}?id=${parcels.all[0]!.landlId!.value}&edit=true`

testForms({
  'a village\'s profile': {
    as: 'test3',
    route: `${profile}/edit?areaid=${village}`,
    fill: page => fill(page, { 基础简介: '柳湾村盛产苹果。' }),
    send: '保存',
    method: 'updateCountryVillageBase',
    done: '保存成功',
  },
  'a village\'s facilities': {
    as: 'test3',
    route: `${profile}/deviceEdit?areaid=${village}&villageId=${villageId(village).value}`,
    fill: page => fill(page, { 公交站: '7' }),
    send: '保存',
    method: 'updateCountryVillageFacilities',
    done: '编辑成功',
  },
  'a parcel\'s grade': {
    as: 'test4',
    route: parcel('landDetail'),
    async fill(page) {
      await page.getByRole('button', { name: '编辑' }).first().click()
      await choose(page, '地力等级', '五等地')
    },
    send: '保存',
    method: 'updateLandDetailMess',
    done: '编辑成功',
  },
  'a parcel\'s crop': {
    as: 'test4',
    route: parcel('landEdit'),
    fill: page => choose(page, '种植作物', '中药材'),
    send: '确认',
    method: 'saveLandPlant',
    done: '保存成功',
  },
})
