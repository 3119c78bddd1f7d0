/*
 * Declares the cases for two shared helpers. `testStored` gets records as the service returns them
 * and the way to save them, while `testForms` gets forms, how to fill and send them, and the text
 * that reports success. All cases run as test3 and concern the same village.
 */
import { villageId } from '@platform/county'
import { zaraService } from '@proto/zara/service'
import { fill } from '../app'
import { testForms } from '../form-troubles'
import { id, long, testStored, uuid } from '../stored-values'

const village = '990121100201'
const manage = '/pages/government/villageManage'

// `read` pairs the loading method with its reply, and `save` pairs the button with the saving
// method. The replies hold awkward values, such as the leading space in ' 12-3' or two codes in
// `identityType`; tidying them would make the cases test less.
testStored({
  'a village\'s profile': {
    as: 'test3',
    route: `${manage}/profile/edit?areaid=${village}`,
    service: zaraService,
    read: ['findMoodProfile', { trafficInfo: long, basicInfo: ' 好', historyInfo: '', rewardInfo: long, picUrl: 'a,b' }],
    save: ['保存', 'updateCountryVillageBase'],
    optional: ['位置交通', '基础简介', '荣誉风采'],
  },
  'a party member': {
    as: 'test3',
    route: `${manage}/partyMember/partyDetail?committeeId=${id}&areaId=${village}`,
    edit: '编辑',
    service: zaraService,
    read: ['findCountryPartyCommitteeById', { committeeId: uuid, area: village, realName: '王五', idCard: 'E12345678', mobilePhone: '0991-2345', holdType: '99', branchName: '没有', partyMoney: '20元', knowledgeLevel: '88', joinPartyTime: { seconds: new Date(2000, 0, 1).getTime(), nanos: 0 } }],
    save: ['保存', 'saveCountryPartyCommittee'],
    optional: ['党费标准'],
  },
  'a villager': {
    as: 'test3',
    route: `${manage}/personManage/personDetail/personEdit?id=${id}`,
    service: zaraService,
    read: ['findCountryFarmerById', { farmerId: uuid, area: village, realName: '王五', paperNumber: '990121850312123', mobilePhone: '13800001234', familyNo: ' 12-3', relationShip: '99', education: '99', nation: '99', politicStatus: '99', identityType: '01,99', isMarriage: '9' }],
    save: ['确认', 'saveCountryFarmer'],
  },
})

const profile = `${manage}/profile`

testForms({
  'a village\'s profile': {
    as: 'test3',
    route: `${profile}/edit?areaid=${village}`,
    // Fills one field only; the others stay as they were loaded.
    fill: page => fill(page, { 基础简介: '柳湾村盛产苹果。' }),
    send: '保存',
    method: 'updateCountryVillageBase',
    done: '保存成功',
  },
  'a village\'s facilities': {
    as: 'test3',
    route: `${profile}/deviceEdit?areaid=${village}&villageId=${villageId(village).value}`,
    // The page needs the id of the village as well as its area code, so the route above looks it
    // up in the platform's data.
    fill: page => fill(page, { 公交站: '7' }),
    send: '保存',
    method: 'updateCountryVillageFacilities',
    done: '编辑成功',
  },
})
