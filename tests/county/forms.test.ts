/*
 * Covers the forms for editing a parcel in two ways. `testStored` gets a stored parcel and the
 * values expected back when it is saved, and `testForms` gets the steps that fill in and send the
 * grade and the crop.
 */
import { parcels } from '@platform/zara/land'
import { zaraService } from '@proto/zara/service'
import { choose } from '../app'
import { testForms } from '../form-troubles'
import { id, testStored } from '../stored-values'

testStored({
  'a parcel': {
    as: 'test4',
    route: `/pages/government/totality/landProfile/landQuery/landDetail?id=${id}&edit=true`,
    edit: '编辑',
    service: zaraService,
    read: ['findLandDetailMess', { landName: '东坡地', landArea: '3.125' }],
    save: ['保存', 'updateLandDetailMess'],
    sent: { landArea: '3.125' },
  },
})

/**
 * Returns a function, so the id of the first parcel is read when the route is needed and not while
 * the tests are being declared.
 */
const parcel = (name: string) => () => `/pages/government/totality/landProfile/landQuery/${name}?id=${parcels.all[0]!.landlId!.value}&edit=true`

testForms({
  'the grade of a parcel': {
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
  'the crop of a parcel': {
    as: 'test4',
    route: parcel('landEdit'),
    // Saving a crop takes two presses, the button of the form and then the confirmation, whereas a
    // grade is sent at once.
    fill: page => choose(page, '种植作物', '中药材'),
    send: ['确认', '确定'],
    method: 'saveLandPlant',
    done: '保存成功',
  },
})
