import { fill, press, text } from '../app'
import { testForms } from '../form-troubles'
import { pickArea } from '../subsidy/pick-area'
import { detailOf, fillRelease, goodsNamed, market } from './market'

testForms({
  'a release': { as: 'test4', route: `${market}/release/release`, fill: fillRelease, send: '立即发布', method: 'addProductInfo', done: '发布成功' },
  'a contact': {
    as: 'test4',
    route: `${market}/harvestAddress/personPage`,
    async fill(page) {
      await fill(page, { '联系人:': '李四', '联系电话': '13811112222' })
      await pickArea(page, '所在区', 'Mirran市')
    },
    send: '完成',
    method: 'addXccsAddress',
    done: '添加成功',
  },
  'a trace step': {
    as: 'test4',
    route: () => `${market}/tracSource/tracSourceAdd?id=${goodsNamed('红富士').categoryBatchId}&type=施肥&num=06`,
    fill: page => fill(page, { 化肥记录: '羊粪', 负责人: '老张' }),
    send: '保存',
    method: 'addXccsProductSource',
    done: '保存成功',
  },
  'an appraisal': {
    as: 'test4',
    route: () => detailOf('西红柿'),
    async fill(page) {
      await press(page, '评价', 'tab')
      await fill(page, { 欢迎大家评论: '很新鲜' })
    },
    send: '发送',
    method: 'addXccsAppraise',
    done: '评价成功',
  },
  'a report': {
    as: 'test4',
    route: () => detailOf('西红柿'),
    async fill(page) {
      await press(page, '更多')
      await text(page, /^举报$/).click()
      await fill(page, { 请填写举报原因: '图片不实' })
    },
    send: '举报',
    method: 'addXccsInform',
    done: '举报成功',
  },
})
