/*
 * Describes the subsidy forms as data for two shared sets of tests. An entry for `testForms` tells
 * who signs in, where the form is, how to fill it in, what to press, which method receives it and
 * which text reports success. The entry for `testStored` pairs a stored record with the button and
 * method that save it.
 */
import { allRecords } from '@platform/nbapp/records'
import { nbAppService } from '@proto/nbapp/service'
import { choose, fill, platform, press } from '../app'
import { testForms } from '../form-troubles'
import { id, testStored } from '../stored-values'
import { auditor, farmer, nb, ownRecord } from './parts'
import { pickArea } from './pick-area'

testForms({
  'a farmer\'s correction': {
    as: farmer,
    // A function, so the record is looked up when the route is needed and not when this table is
    // built.
    route: () => `${nb}/pages/cockpit/subsidtEdit/subsidtEdit?detail=${ownRecord(farmer).appDetail}`,
    fill: page => fill(page, { '其他不补贴面积（亩）': '0.5' }),
    send: '保存',
    method: 'saveBonus',
    done: '保存成功',
    refused: '保存未成功，该记录可能已上报',
  },
  'an auditor\'s decision': {
    as: auditor,
    // Takes the first record in state 1, the state in which an auditor can decide. The test data
    // must contain one.
    route: () => `${nb}/pages/index/toDolist/module/subsidyDetail?current=0&detailId=${allRecords().find(({ state }) => state === '1')!.detailId}`,
    // 驳回 opens the field for the reason, so it belongs to filling in. The decision itself is sent
    // with 确定.
    async fill(page) {
      await press(page, '驳回')
      await fill(page, { 请填写驳回原因: '面积不符' })
    },
    send: '确定',
    method: 'verifyBonus',
    done: '已驳回',
    isFinal: true,
    cannotVerify: true,
    refused: '审核未成功，该记录可能已审核',
  },
  'a new auditor': {
    as: auditor,
    route: `${nb}/pages/index/auditManagement/addAuditor`,
    async fill(page) {
      await fill(page, { 姓名: '王小明', 电话: '13511112222', 部门名称: '财政所' })
      await pickArea(page, '管辖范围', 'Mirran市', 'Wenlo县')
    },
    send: '确认',
    method: 'addSysPerson',
    done: '添加成功',
    isFinal: true,
  },
  'a message': {
    as: auditor,
    route: `${nb}/pages/index/sendMessage/sendMessage`,
    async fill(page) {
      await choose(page, '接收对象', 'Wenlo县财政局')
      await choose(page, '消息类型', '信息核对')
      // The title ends in a space and the text in a line break, so trimming would change both.
      await fill(page, { 标题: '请核对账号 ', 内容: '有三户未到账\n' })
    },
    send: '确认',
    method: 'sendMessage',
    done: '发送成功',
    refused: '发送失败，请重试',
    isFinal: true,
  },
  'a bank card': {
    as: farmer,
    route: `${nb}/pages/user/cartoonBinding`,
    async fill(page) {
      await fill(page, { 卡号: '6222021234567890', 开户行: '青禾信用社' })
      await choose(page, '银行名称', '农信社')
    },
    send: '确认绑卡',
    method: 'addYktCard',
    done: '绑卡成功',
    isFinal: true,
    refused: '绑卡未成功，请核对填写的信息',
  },
  'a new password': {
    as: farmer,
    route: `${nb}/pages/user/modifypass`,
    // Reads the old password from the account at the moment of filling in. The new one is typed
    // twice and must match.
    fill: page => fill(page, { 旧密码: platform.accounts.find(({ userName }) => userName === farmer)!.password, 新密码: 'new2025', 确认密码: 'new2025' }),
    send: '确认',
    method: 'resetPwd',
    done: '修改成功',
    isFinal: true,
  },
  'feedback': {
    as: farmer,
    route: `${nb}/pages/index/Feedback/coupleback`,
    // Sending takes two presses in this order: 提交, then 确定 in the confirmation.
    fill: page => fill(page, { 意见描述: '希望有短信提醒' }),
    send: ['提交', '确定'],
    method: 'addArticle',
    done: '提交成功',
    isFinal: true,
    refused: '提交失败，请重试',
  },
})

// The same `id` is in the route and the record. The areas use unusual spellings of numbers: .5 is
// 0.5, +2 is 2, 00 is 0 and 1e2 is 100, while 1.0000000001 has ten decimals.
testStored({
  'a farmer\'s subsidised land': {
    as: 'test4',
    route: `/packages/tavlo-nb-app/pages/cockpit/subsidtEdit/subsidtEdit?detail=${id}`,
    service: nbAppService,
    read: ['updateBonus', { appDetail: id, gdConfirmArea: '3', gdStateOwnArea: '.5', gdNoLivestockArea: '1.0000000001', gdNoForestOwnerArea: '0', gdNoFacilitiesArea: '+2', gdNoCultivationArea: '00', gdNoAbandonArea: '0', gdNoOther: '1e2' }],
    save: ['保存', 'saveBonus'],
  },
})
