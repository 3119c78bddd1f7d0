/*
 * Feeds `testStored` a table of edit forms, each paired with a stored record that is awkward to
 * show and save again: overlong texts, unknown codes, stray spaces, negative or very precise
 * numbers. An entry names the account, the page and the service, then the call that reads the
 * record with its reply, and the button and call that save it. Fixtures used by several entries
 * are built first, while the module loads, and are shared by reference, so a change to one affects
 * every entry that uses it.
 */
import { identityNumber } from '@platform/identity-number'
import { seeded } from '@platform/xyloan/seeds'
import { bmfwService } from '@proto/bmfw/service'
import { collectiveService } from '@proto/collective/service'
import { nbAppService } from '@proto/nbapp/service'
import { plagueService } from '@proto/plague/service'
import { xccsService } from '@proto/xccs/service'
import { xyloanExtraService, xyloanService } from '@proto/xyloan/service'
import { zaraService } from '@proto/zara/service'
import { testStored } from '../stored-values'

/**
 * Stands both in the query of a route and in the reply for that page, so the record that comes
 * back carries the id the page was opened with. Replacing it on one side only would break that
 * match. It has the shape of a version 4 UUID (third group starts with 4, fourth with 8), so a
 * format check accepts it.
 */
const id = '00000000-0000-4000-8000-000000000001'
/**
 * The same id as a message with a `value` field. The collective, party member, villager and loan
 * records hold their ids this way, while the epidemic, job and market records take the bare
 * string. The two forms are not interchangeable in a reply.
 */
const uuid = { value: id }
/**
 * Used in the query of the village profile and party member pages and as `area` in the party
 * member and villager replies, so that page and record agree. Entries with `外村` or `000` as their
 * village deliberately differ from it.
 */
const village = '990121100201'
/**
 * 6 characters × 300 = 1800 characters, or 5400 bytes in UTF-8. It has no space at either end, so
 * trimming leaves it alone, and a shorter result can only come from cutting the text off.
 */
const long = '苹果和花椒。'.repeat(300)
/**
 * Built from area, birth date and serial number rather than typed out, so the parts stay readable.
 * The villager and the loan application instead store the 15-digit form of the same parts,
 * `990121850312123`, which has a two-digit year and no check digit.
 */
const idCard = identityNumber('990121', '19850312', 123)
/**
 * Spread into the replies for a job, used things and an idle person, which share these two field
 * names. The space inside the name is part of the value: trimming the ends does not remove it, but
 * stripping all spaces would.
 */
const contact = { issueName: '王 小明', issuePhone: '13800001234' }

/**
 * Each of these prefixes serves three entries, which append the rest of the path and the query.
 * The parcel and the subsidised land write their routes in full, because they lie under none of
 * the prefixes.
 */
const collective = '/pages/cooperation/villageProfile/stockManage/editPage'
const epidemic = '/pages/epidemic'
const manage = '/pages/government/villageManage'
const services = '/pages/servicePage'
const market = '/packages/tavlo-xccs-app/pages/ruralMarket'
const shop = '/packages/tavlo-jyxc-app/pages'
const loans = '/packages/tavlo-xyloan-app/pages'
/**
 * The three loan entries sign in with a phone number taken from the seeds, not with a fixed test
 * account. Their routes carry a status but no record id. The lookup runs while the module loads,
 * so if it yields nothing, reading `phone` throws before any test is registered.
 */
const borrower = seeded('sentBack').phone

/**
 * Shared by the returned and the watched person, whose pages read through the same method. The
 * name starts with a space, which trimming would remove. `toLowerCase` can only affect a final X
 * of the identity number, as digits have no case.
 */
const person = { realName: ' 王小明', idCard: idCard.toLowerCase(), mobilePhone: '13800001234' }
/**
 * Serves as the reply, with `counterId` added, and as the expected `sent` value without it. The
 * spread is shallow: nested objects such as `counterPaperValue` are the same in both, so code that
 * altered one in place would change the expectation too and hide the difference. Rounded to two
 * decimals, 5699.999999999999 becomes 5700.00. The build date, counted in seconds from 1970, falls
 * about 30,000 years later: a `Date` can hold it, but a four-digit year cannot.
 */
const collateral = {
  counterType: '抵押物',
  counterPledgeType: '留置',
  counterName: '王五',
  counterPledgeName: long,
  counterPaperValue: { value: '5699.999999999999' },
  counterMarketValue: { value: '-1' },
  counterPledgeRate: { value: '0.6666666666666666' },
  counterPledgeValue: { value: '1' },
  counterBuildDate: { seconds: 946_700_000_000, nanos: 0 },
  counterAddress: '旧县',
  counterAddressDetail: long,
  counterBaseInfo: long,
}
/**
 * An amount that is text, not a plain number: `Number` turns it into NaN, and `parseFloat` gives
 * -12.5 and drops 万 (ten thousand), which makes the amount 10,000 times too small. The cooperative
 * uses it for both of its income fields.
 */
const yuan = { value: '-12.5万' }

// `read` pairs a method with its reply, and `save` pairs a button with a method. A third item in
// `save` names the service when it is not the one that reads, as for the collateral. `sent` spells
// out values in the shape of the save request, which may differ from the reply: the share count
// `'-3'` becomes the number -3, `'.5'` becomes 0.5, and the shop's `productLable` becomes
// `lableName`. Decimals wrapped in `value` stay text: as a number, 12345678901234567.5 would turn
// into 12345678901234568.
testStored({
  'a cooperative': {
    as: 'test3',
    route: `${collective}/editVillage?id=${id}`,
    service: collectiveService,
    read: ['findCollectiveEconomyById', { collectiveId: uuid, collectiveName: '柳湾合作社 ', economyManager: '王五', state: '注销', creditCode: '9-1', moneySource: '自筹', income: yuan, villageAssetsIncome: yuan, businessScale: long }],
    save: ['保存', 'updateCollectiveEconomy'],
  },
  'a cooperative\'s summary': {
    as: 'test1',
    route: `${collective}/editProfile`,
    service: collectiveService,
    read: ['findVillageSummary', { summary: long }],
    save: ['保存', 'findVillageSummary'],
  },
  'a holder of shares': {
    as: 'test3',
    route: `${collective}/editStockManage?editId=${id}`,
    service: collectiveService,
    read: ['findCollectiveShareById', { shareId: uuid, realName: '王五', idCard, populationShares: '-3', groupedAgeShares: '0.125', totalShares: '1234567890.123456', shareCapital: '.5' }],
    save: ['保存', 'updateCollectiveShare'],
    sent: { populationShares: -3, groupedAgeShares: 0.125, totalShares: 1234567890.123456, shareCapital: 0.5 },
  },
  'a returned person': {
    as: 'test4',
    route: `${epidemic}/epidemicReported/addReturnPerson?type=return&id=${id}`,
    service: plagueService,
    read: ['findYqPersonById', { personId: id, ...person }],
    save: ['保存', 'saveYqPerson'],
  },
  'a watched person': {
    as: 'test3',
    route: `${epidemic}/organCenter/specialMenu/addPerson?id=${id}`,
    service: plagueService,
    read: ['findYqPersonById', { personId: id, ...person, registerType: 77, reason: long }],
    save: ['保存', 'updateYqPerson'],
  },
  // A read-only form asks for nothing: a child has no phone.
  'a reported vaccination': {
    as: 'test3',
    route: `${epidemic}/vaccination/vaccinationReport?id=${id}&type=1&notice=1`,
    service: plagueService,
    read: ['findYqInoculationDetailById', { inoculationDetailId: id, realName: '王小小', isInoculation: 0, inoculationTimes: 5 }],
    save: ['添加到尚未安排', 'updateYqInoculationDetail'],
    sent: { inoculationDetailId: id },
  },
  'a village\'s profile': {
    as: 'test3',
    route: `${manage}/profile/edit?areaid=${village}`,
    service: zaraService,
    read: ['findMoodProfile', { trafficInfo: long, basicInfo: ' 好', historyInfo: '', rewardInfo: long, picUrl: 'a,b' }],
    save: ['保存', 'updateCountryVillageBase'],
  },
  'a party member': {
    as: 'test3',
    route: `${manage}/partyMember/partyDetail?committeeId=${id}&areaId=${village}`,
    edit: '编辑',
    service: zaraService,
    read: ['findCountryPartyCommitteeById', { committeeId: uuid, area: village, realName: '王五', idCard, mobilePhone: '', holdType: '99', branchName: '没有', partyMoney: '20元', knowledgeLevel: '88', joinPartyTime: { seconds: 946_700_000_000, nanos: 0 } }],
    save: ['保存', 'saveCountryPartyCommittee'],
  },
  'a villager': {
    as: 'test3',
    route: `${manage}/personManage/personDetail/personEdit?id=${id}`,
    service: zaraService,
    read: ['findCountryFarmerById', { farmerId: uuid, area: village, realName: '王五', paperNumber: '990121850312123', mobilePhone: '13800001234', familyNo: ' 12-3', relationShip: '99', education: '99', nation: '99', politicStatus: '99', identityType: '01,99', isMarriage: '9' }],
    save: ['确认', 'saveCountryFarmer'],
  },
  'a parcel': {
    as: 'test4',
    route: `/pages/government/totality/landProfile/landQuery/landDetail?id=${id}&edit=true`,
    edit: '编辑',
    service: zaraService,
    read: ['findLandDetailMess', { landName: '东坡地', landArea: '3.125' }],
    save: ['保存', 'updateLandDetailMess'],
    sent: { landArea: '3.125' },
  },
  'a job': {
    as: 'test4',
    route: `${services}/parttimeJob/parttimeForm?id=${id}`,
    service: bmfwService,
    read: ['findServiceWorkById', { workId: id, workTitle: '摘苹果', workDays: '三到五天，看天气，最多不过半个月', workerNum: '3-5', workPay: '面议', payType: '季结', workAddress: '村口', village: '外村', workRequire: long, ...contact }],
    save: ['确认', 'saveServiceWork'],
  },
  'used things': {
    as: 'test4',
    route: `${services}/secondHand/releaseForm?id=${id}`,
    service: bmfwService,
    read: ['findServiceGoodsSupplyById', { goodsSupplyId: id, discriptiom: long, serviceImage: 'a,b,c,d,e,f,g,h,i,j', address: '村口', goodsType: 99, goodsPrice: -0.125, pickUpWay: '快递', village: '外村', ...contact }],
    save: ['发布', 'updateServiceGoodsSupply'],
  },
  'an idle person': {
    as: 'test4',
    route: `${services}/IdleRental/idelForm?id=${id}`,
    service: bmfwService,
    read: ['findServicePersonById', { personId: id, ...contact, idCard: '旧证12', gender: 1, age: -1, village: '000', address: '村口', skill: '焊接、驾驶，,养蜂', comment: long }],
    save: ['确认', 'saveServicePerson'],
  },
  'goods of the market': {
    as: 'test4',
    route: `${market}/release/release?id=${id}`,
    service: xccsService,
    read: ['getProductDetailInfo', { productId: id, productName: '苹果', parentProductCategotyId: '77', parentProductCategotyName: '旧类', productCategoryId: '78', productCategoryName: '旧小类', productPrice: '3.125', salePrice: '-1', unit: '车', stock: '-2', discriptiom: long, coverPicture: 'c', slideShowImage: 'a,b,d,e,f,g', images: 'h', address: '外村', linkName: '王五', phone: '0359-1234567', pickUpWay: '自提,快递', top: '', isBlockchain: '', sellStatus: '9' }],
    save: ['保存', 'updateProductInfo'],
    sent: { productPrice: 3.125, salePrice: -1, unit: '车', stock: -2, discriptiom: long, coverPicture: 'c', slideShowImage: 'a,b,d,e,f,g', phone: '0359-1234567', pickUpWay: '自提,快递', sellStatus: '9', productCategoryId: '78' },
  },
  'an address of the market': {
    as: 'test4',
    route: `${market}/harvestAddress/editAddress?id=${id}`,
    service: xccsService,
    read: ['findXccsAddressById', { addressId: id, linkName: '王五 ', phone: '13800001234', wechat: ' w', area: '旧区 ', address: '村口 ', lable: '果园', defalutValue: '1' }],
    save: ['完成', 'updateXccsAddress'],
  },
  'a trace step': {
    as: 'test4',
    route: `${market}/tracSource/tracSourceAdd?id=${id}&type=种植&num=02&edit=true`,
    service: xccsService,
    read: ['findXccsProductSourceById', { productSourceId: id, rowSpacing: -0.5, plantSpacing: 1e-7, sowingDepth: 3, seedingRate: 2, harvestArea: 1.5, hazardousPart: '叶', chargePerson: '王五 ', startTime: '2024-01-02 08:30', endTime: '去年', remark: ' 无', images: 'a,b,c,d,e,f,g,h,i,j' }],
    save: ['保存', 'updateXccsProductSource'],
  },
  'goods of the shop': {
    as: 'test4',
    route: `${shop}/jyxcRelease/jyxcRelease?id=${id}`,
    service: xccsService,
    read: ['getProductDetailInfo', { productId: id, productName: '菠菜', productCategoryId: '77', productCategoryName: '旧类', pickDate: '今早', productPrice: '3.125', salePrice: '12345678.12345', unit: '把', stock: '-2', discriptiom: long, images: 'h', slideShowImage: 'a,b', coverPicture: 'c', productLable: '有机,新鲜绿色', goodsArea: '旧货架', storeId: id, storeName: '旧店', address: '外村', linkName: '王五', phone: '0359-1234567', sellStatus: '9', pickUpWay: '快递', expressFee: '1.125' }],
    save: ['完成', 'updateProductInfo'],
    sent: { productPrice: 3.125, salePrice: 12345678.12345, stock: -2, pickDate: '今早', coverPicture: 'c', slideShowImage: 'a,b', lableName: '有机,新鲜绿色', goodsArea: '旧货架', storeId: id, sellStatus: '9', pickUpWay: '快递', expressFee: 1.125 },
  },
  'an address of the shop': {
    as: 'test4',
    route: `${shop}/userCenter/addressCenter/addAddress/addAddress?id=${id}`,
    service: xccsService,
    read: ['findXccsAddressById', { addressId: id, linkName: '王五 ', phone: '13800001234', wechat: ' w', area: '旧区 ', address: '柳湾村12号', lable: '果园', defalutValue: '0' }],
    save: ['完成', 'updateXccsAddress'],
  },
  'a shop': {
    as: 'test4',
    route: `${shop}/userCenter/storeHomeCenter/addStore/addStore?id=${id}`,
    service: xccsService,
    read: ['findXccsStoreById', { storeId: id, storeName: '鲜果店 ', storeImage: 'a,b', storeSendDate: '早上', addressId: 'x', address: '外村', linkName: '王五', phone: '1', goodAreaName: '旧货架,推荐' }],
    save: ['确定', 'updateXccsStore'],
    sent: { storeId: id, storeName: '鲜果店 ', storeImage: 'a,b', addressId: 'x', goodsArea: '旧货架,推荐' },
  },
  'a farmer\'s subsidised land': {
    as: 'test4',
    route: `/packages/tavlo-nb-app/pages/cockpit/subsidtEdit/subsidtEdit?detail=${id}`,
    service: nbAppService,
    read: ['updateBonus', { appDetail: id, gdConfirmArea: '3', gdStateOwnArea: '.5', gdNoLivestockArea: '1.0000000001', gdNoForestOwnerArea: '0', gdNoFacilitiesArea: '+2', gdNoCultivationArea: '00', gdNoAbandonArea: '0', gdNoOther: '1e2' }],
    save: ['保存', 'saveBonus'],
  },
  'a loan application': {
    as: borrower,
    route: `${loans}/application/application?status=编辑`,
    service: xyloanExtraService,
    read: ['getItemBaseInfo', {
      xyItem: { itemId: uuid, applySubject: '个人', applyAmount: { value: '5699.999999999999' }, lifeTime: 7, loanUseId: '02', loanUse: '资金周转', paymentMethod: '随意', paymentSource: long, loanBank: '旧银行', haveLoan: '是' },
      xySubject: { subjectId: uuid, subjectName: '王五', subjectPhone: '13800001234', peopleIdNo: '990121850312123', peopleMaritalStatus: '分居', actualBusinessAddress: '旧县', actualBusinessAddressMinute: long, creditRecord: '不明' },
    }],
    save: ['提交', 'saveItemBaseInfo'],
    sent: {
      xyItem: { applyAmount: { value: '5699.999999999999' }, lifeTime: 7, paymentMethod: '随意', paymentSource: long, loanBank: '旧银行' },
      xySubject: { peopleIdNo: '990121850312123', peopleMaritalStatus: '分居', actualBusinessAddress: '旧县', actualBusinessAddressMinute: long, creditRecord: '不明' },
    },
  },
  'a section on land': {
    as: borrower,
    route: `${loans}/application/assets?status=编辑`,
    service: xyloanExtraService,
    read: ['findSubjectAssetFileList', { listList: [{ xysubjectasset: { assetId: uuid, ownLandArea: { value: '0.6666666666666666' }, ownLandYear: { value: '-2' }, landMoveArea: { value: '12345678901234567.5' }, landMoveYear: { value: '约5' }, agritainmentNum: -3, agritainmentName: long, annualIncome: { value: '5699.999999999999' } } }] }],
    save: ['提交', 'saveSubjectAsset'],
    sent: { listList: [{ xysubjectasset: { ownLandArea: { value: '0.6666666666666666' }, ownLandYear: { value: '-2' }, landMoveArea: { value: '12345678901234567.5' }, landMoveYear: { value: '约5' }, agritainmentNum: -3, agritainmentName: long, annualIncome: { value: '5699.999999999999' } } }] },
  },
  'a collateral': {
    as: borrower,
    route: `${loans}/application/counterGuarantee?status=编辑`,
    service: xyloanService,
    read: ['findXySubjectCounterGuaranteeList', { resultsList: [{ counterId: uuid, ...collateral }] }],
    save: ['提交', 'saveSubjectCounterGuaranteeList', xyloanExtraService],
    sent: { listList: [collateral] },
  },
})
