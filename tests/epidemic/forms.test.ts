/*
 * Declares two tables of cases and hands each to a shared helper. A case for `testForms` names an
 * account, a route, a function that fills the form, the button or buttons to press and the service
 * method that goes with sending. A case for `testStored` instead names the method that reads a
 * record, with the record's fields, and then the button and method that save it. The first table
 * thus starts from forms filled by hand, the second from values that are already stored, some of
 * them in unusual shapes.
 */
import { resident } from '@codes/zara'
import { absentMember, contactOf, extras, home, stranger, villager } from '@platform/plague/seed-people'
import { plagueService } from '@proto/plague/service'
import { choose, expect, field, fill, press } from '../app'
import { testForms } from '../form-troubles'
import { id, idCard, long, testStored } from '../stored-values'
import { centre, fillClockIn, fillPerson, fillTrip, fillVisit, fillWatched, reported } from './steps'

testForms({
  'a clock-in': {
    as: 'test4',
    route: `/pages/epidemic/healthPunch/punchReport?id=${villager.farmerId!.value}`,
    fill: page => fillClockIn(page, '36.5'),
    send: ['上报', '直接打卡'],
    method: 'addYqClock',
    isFinal: true,
  },
  'a report of a return to the village': {
    as: 'test4',
    route: `${reported}/returnReport`,
    async fill(page) {
      // Select the person first: trip 0 belongs to the first person selected, so its fields need a
      // selection.
      await press(page, absentMember.realName, 'checkbox')
      await fillTrip(page, 0, '放假', [[['Harlu省'], '火车', 'K88']])
    },
    send: '上报',
    method: 'addReportMessage',
    isFinal: true,
  },
  'a visitor registration': {
    as: 'test5',
    route: `${reported}/visitorsReport`,
    fill: page => fillVisit(page, stranger(65)),
    send: '上报',
    method: 'saveYqPerson',
    isFinal: true,
  },
  'a resident from outside the village': {
    as: 'test3',
    route: `${centre}/currentPeople/addOtherPeople`,
    // The empty `mobilePhone` comes after the spread and so replaces the stranger's number. This
    // case covers a resident who is added without a phone.
    fill: page => fillPerson(page, { ...stranger(66), mobilePhone: '' }),
    send: '添加',
    method: 'addCountryFarmerLive',
    done: '添加成功',
    isFinal: true,
  },
  'a complaint about a neighbour': {
    as: 'test4',
    route: `${reported}/supervisionReport`,
    fill: page => fill(page, { 描述问题: '有人聚餐' }),
    send: '上报',
    method: 'saveYqSuperviseReport',
    isFinal: true,
  },
  'a new person whose return can be reported': {
    as: 'test4',
    route: `${reported}/addReturnPerson?type=return&id=`,
    // The cases that enter strangers use different serials (65, 66, 67 and 69), so no two of them
    // enter the same person.
    fill: page => fillPerson(page, stranger(67)),
    send: '保存',
    method: 'addReportPerson',
  },
  'a villager whose return can be reported': {
    as: 'test4',
    route: `${reported}/addReturnPerson?type=return&id=`,
    // The `!` relies on the seed data having at least one such person for `home`. With an empty
    // list, `contactOf` would receive undefined.
    fill: page => fillPerson(page, contactOf(extras(home, resident.yes)[0]!)),
    send: '保存',
    method: 'addReportPerson',
  },
  'a person who needs special attention': {
    as: 'test3',
    route: `${centre}/specialMenu/addPerson`,
    fill: page => fillWatched(page, stranger(69)),
    send: '添加',
    method: 'saveYqPerson',
    done: '添加成功',
  },
  'a vaccination report': {
    as: 'test4',
    route: '/pages/epidemic/vaccination/vaccinationReport',
    async fill(page) {
      // The page fills in the user's own identity number some time after it opens. Waiting for it
      // ensures that the form is complete before it is sent, since this case types neither a name
      // nor a number.
      await expect.poll(() => field(page, '身份证号').inputValue()).toBe(villager.paperNumber)
      await choose(page, '未接种原因类型', '有禁忌症')
      // Here `fill` is the imported helper. The name of a method in an object literal is not in
      // scope in its own body, so this does not call itself.
      await fill(page, { 备注: '对疫苗成分过敏' })
    },
    send: '上报',
    method: 'saveYqInoculation',
    isFinal: true,
    cannotVerify: true,
  },
})

const epidemic = '/pages/epidemic'
/**
 * Stored values need not look like typed ones: this name starts with a space, a letter in the
 * identity number is in lower case, and the phone number is a landline with a hyphen.
 */
const person = { realName: ' 王小明', idCard: idCard.toLowerCase(), mobilePhone: '0991-2345678' }

testStored({
  'a person whose return can be reported': {
    as: 'test4',
    route: `${epidemic}/epidemicReported/addReturnPerson?type=return&id=${id}`,
    service: plagueService,
    read: ['findYqPersonById', { personId: id, ...person }],
    save: ['保存', 'saveYqPerson'],
  },
  'a person who needs special attention': {
    as: 'test3',
    route: `${epidemic}/organCenter/specialMenu/addPerson?id=${id}`,
    service: plagueService,
    read: ['findYqPersonById', { personId: id, ...person, registerType: 77, reason: long }],
    save: ['保存', 'updateYqPerson'],
    optional: ['关注原因'],
  },
  // This record has no phone number, like those of most children. The village head cannot add one here, so the form must accept that.
  'the confirmation of a vaccination': {
    as: 'test3',
    route: `${epidemic}/vaccination/vaccinationReport?id=${id}&type=1&notice=1`,
    service: plagueService,
    read: ['findYqInoculationDetailById', { inoculationDetailId: id, realName: '王小小', isInoculation: 0, inoculationTimes: 5 }],
    save: ['添加到尚未安排', 'updateYqInoculationDetail'],
    sent: { inoculationDetailId: id },
  },
  // The village head cannot add the missing photo either.
  'the confirmation of a vaccination without a photo': {
    as: 'test3',
    route: `${epidemic}/vaccination/vaccinationReport?id=${id}&type=1&notice=1`,
    service: plagueService,
    read: ['findYqInoculationDetailById', { inoculationDetailId: id, realName: '王小小', isInoculation: 1, inoculationTimes: 1 }],
    save: ['添加到已接种未完成', 'updateYqInoculationDetail'],
    sent: { inoculationDetailId: id },
  },
})
