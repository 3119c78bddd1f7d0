/*
 * Describes the forms of the village register as a table for `testForms`, covering villagers,
 * party members and groups. Each entry names an account, a route, a `fill` step that prepares the
 * page, the buttons that send it and the service method behind them. `fill` stops before the
 * sending tap, so that `testForms` decides when the form goes out.
 */
import type { Page } from 'playwright-core'
import { identityNumber } from '@platform/identity-number'
import { groups } from '@platform/zara/person-groups'
import { choose, fill, press } from '../app'
import { testForms } from '../form-troubles'

const village = '990121100201'
const manage = '/pages/government/villageManage'
const people = `${manage}/personManage`
/**
 * Built by the helper because the form rejects a number with a wrong last character.
 */
const idCard = identityNumber('990121', '19900307', 1)
/**
 * A function, so that the first group is looked up when the route is needed, not when the module
 * loads.
 */
const group = () => `${people}/groupMange/editGroup?id=${groups.all[0]!.groupId!.value}&title=${groups.all[0]!.groupName}`

async function fromMenu(page: Page, name: string) {
  await press(page, '更多')
  await page.getByRole('menuitem', { name }).click()
}

/**
 * The lookahead skips the box for all rows, people without an account and existing members:
 * `全选(0)` is refused, a plain name is accepted. The final dot also refuses a box without a name.
 */
const tickFirst = (page: Page) => page.getByRole('checkbox', { name: /^(?!.*(?:全选|未注册|已在群组中))./ }).first().click()
const tickToDelete = (page: Page) => fromMenu(page, '删除').then(() => tickFirst(page))

testForms({
  'a new villager': {
    as: 'test3',
    route: `${people}/personDetail/personEdit`,
    // In the body, `fill` is still the imported helper, because a method's name creates no
    // variable there.
    async fill(page) {
      await fill(page, { 姓名: '欧阳新', 身份证号: idCard, 联系方式: '13711112222', 户号: '100201999' })
      await choose(page, '与户主关系', '户主')
      await choose(page, '学历', '高中')
      await choose(page, '婚姻状况', '未婚')
    },
    send: '确认',
    method: 'saveCountryFarmer',
    done: '保存成功',
  },
  'a new party member': {
    as: 'test3',
    route: `${manage}/partyMember/partyDetail?areaId=${village}`,
    async fill(page) {
      await fill(page, { 姓名: '欧阳新', 身份证号: idCard })
      await choose(page, '职务', '宣传委员')
      await choose(page, '所在支部', '柳湾村党支部')
    },
    send: '保存',
    method: 'saveCountryPartyCommittee',
    done: '保存成功',
  },
  'deleting villagers': {
    as: 'test3',
    route: `${people}/personQuery/personQuery?areaid=${village}`,
    fill: tickToDelete,
    send: ['删除', '确定'],
    method: 'batchDeleteCountryFarmer',
  },
  'deleting party members': {
    as: 'test3',
    route: `/pages/government/partryManage/member/member?areaid=${village}&name=柳湾村`,
    fill: tickToDelete,
    send: ['删除', '确定'],
    method: 'batchDeleteCountryPartyCommittee',
    done: '删除成功',
  },
  'a new group': {
    as: 'test3',
    route: `${people}/groupMange/groupMange`,
    async fill(page) {
      await fromMenu(page, '新增群组')
      await page.getByPlaceholder('群组名称').fill('护校队')
    },
    send: '确认',
    method: 'addCountryPersonGroup',
    done: '添加成功',
  },
  'a group\'s name': {
    as: 'test3',
    route: group,
    fill: page => fill(page, { 群组名称: '护学队' }),
    send: '保存',
    method: 'updateCountryPersonGroup',
    done: '修改成功',
  },
  'adding members to a group': {
    as: 'test3',
    route: group,
    // People who cannot be added are listed as well, so this relies on `tickFirst` to skip them.
    fill: page => press(page, '添加成员').then(() => tickFirst(page)),
    send: '确认',
    method: 'addGroupPerson',
    done: '添加人员成功',
  },
  'removing members from a group': {
    as: 'test3',
    route: group,
    fill: page => press(page, '移除成员').then(() => tickFirst(page)),
    send: '确认',
    method: 'deleteGroupPerson',
    done: '删除人员成功',
  },
  'deleting groups': {
    as: 'test3',
    route: `${people}/groupMange/modules/delGroup`,
    fill: tickFirst,
    send: '删除',
    method: 'batchDeleteCountryPersonGroup',
    done: '删除成功',
  },
})
