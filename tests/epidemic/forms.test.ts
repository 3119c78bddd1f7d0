import { absentMember, stranger, villager } from '@platform/plague/seed-people'
import { fill, press } from '../app'
import { testForms } from '../form-troubles'
import { centre, fillClockIn, fillPerson, fillTrip, fillVisit, reported } from './steps'

testForms({
  'a clock-in': {
    as: 'test4',
    route: `/pages/epidemic/healthPunch/punchReport?id=${villager.farmerId!.value}`,
    fill: page => fillClockIn(page, '36.5'),
    send: ['上报', '直接打卡'],
    method: 'addYqClock',
  },
  'a return': {
    as: 'test4',
    route: `${reported}/returnReport`,
    async fill(page) {
      await press(page, absentMember.realName, 'checkbox')
      await fillTrip(page, 0, '放假', [[['Harlu省'], '火车', 'K88']])
    },
    send: '上报',
    method: 'addReportMessage',
  },
  'a visit': {
    as: 'test5',
    route: `${reported}/visitorsReport`,
    fill: page => fillVisit(page, stranger(65)),
    send: '上报',
    method: 'saveYqPerson',
  },
  'an outside resident': {
    as: 'test3',
    route: `${centre}/currentPeople/addOtherPeople`,
    fill: page => fillPerson(page, { ...stranger(66), mobilePhone: '' }),
    send: '添加',
    method: 'addCountryFarmerLive',
    done: '添加成功',
  },
  'a complaint': {
    as: 'test4',
    route: `${reported}/supervisionReport`,
    fill: page => fill(page, { 描述问题: '有人聚餐' }),
    send: '上报',
    method: 'saveYqSuperviseReport',
  },
})
