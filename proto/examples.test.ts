import type { Message, MessageType, Partly } from '@proto/runtime'
import { ServiceGoodsSupply, ServiceGoodsSupplyDto } from '@proto/bmfw'
import { CmsArticle, CmsArticleDto, CmsArticleDtoPage, CmsArticleReq, CmsCategoryDto, CmsCategoryKeyList, CmsCategorysStatDto, CmsFiles, CmsFilesDto, CmsFilesDtoPage, CmsFilesKeyList, CmsSite, CmsSiteDto, CmsSpecialCategory, CmsSpecialCategoryDto, CmsSpecialPri, CmsTops, CmsTopsDto, SiteArticlePageReq, SiteArticlePageResList } from '@proto/cms'
import { CollectiveEconomy, CollectiveEconomyDto, CollectiveShare, CollectiveShareDto } from '@proto/collective'
import { DictEntry, DictEntryDto } from '@proto/dict'
import { FlsHomeDemand, FlsHomeDemandDto, FlsSupplyInfo, FlsSupplyInfoDto } from '@proto/fls'
import { WorkMsgLeave, WorkMsgLeaveDto, WorkMsgNotice, WorkMsgNoticeDto, WorkMsgNoticeReq } from '@proto/message'
import { AddPersonMessageReq, AllCodeStatisticsRes, BonusDetailStaticReq, CodeStatisticsByAreaRes, fxjzSzListRes, PeopleDetailReq, SaveBonusReq, UpdateBonusRes } from '@proto/nbapp'
import { YqInoculation, YqInoculationDto, YqPerson, YqPersonDto, YqReportLog, YqReportLogDto } from '@proto/plague'
import { CustomEnumValueMap, FileHash } from '@proto/protobuf'
import { fromObject } from '@proto/runtime'
import { TddpSupplyInfo, TddpSupplyInfoDto, TddpSupplyInfoMap } from '@proto/tddp'
import { TravelComment, TravelCommentDto, TravelRoom, TravelRoomDto, TravelSite, TravelSiteDto, TravelSiteReq } from '@proto/travel'
import { AddProductInfoReq, PayLog, PayLogDto, UpdateProductInfoReq, XccsAddress, XccsAddressDto, XccsOrderInfo, XccsOrderInfoDto, XccsOrderInfoDtoList, XccsPeopleRelationship, XccsPeopleRelationshipDto } from '@proto/xccs'
import { BankStartRemoveDto, CommentResult, XyItem, XyItemComment, XyItemCommentDto, XyItemCommentRecord, XyItemCommentRecordDto, XyItemDto, XyItemLoan, XyItemRefund, XyItemRefundDto } from '@proto/xyloan'
import * as yktapp from '@proto/yktapp'
import { CountryFarmer, CountryFarmerDto, CountryFarmerKeyList, CountryFarmerReq, CountryLineChart, CountryPartyCommittee, CountryPartyCommitteeDto, CountryPersonsGroups, CountryVillageBase, CountryVillageBaseDto, CountryVillageImage, CountryVillageImageDto, CountryVillageImageReq, HouseDetailDtoPage, LandChangeInfo, LandDetailDto, LandEnvironment, LandEnvironmentDto, LandFile, LandFileDto, LandPlant, LandStatDto, UserReq, UserRes } from '@proto/zara'
import * as older from '@proto/zara-older'
import { describe, expect, it } from 'vitest'

/** A description, the message's class, its plain object and its bytes. */
type Example = [what: string, type: MessageType<any>, record: object, bytes: string]

function example<T extends Message>(what: string, type: MessageType<T>, record: Partly<ReturnType<T['toObject']>>, bytes: string): Example {
  return [what, type, record, bytes]
}

const toHex = (bytes: Uint8Array) => Buffer.from(bytes).toString('hex').replace(/..(?=.)/g, '$& ').toUpperCase()
const fromHex = (text: string) => new Uint8Array(Buffer.from(text.replaceAll(' ', ''), 'hex'))

/** How values are encoded. */
const rules = [
  example('fields at their default are not written', CmsArticleReq, { categoryId: '3', curPage: 1, pageSize: 5, title: '' }, '0A 01 33 10 01 18 05'),
  example('an empty message has no bytes', CmsArticleDtoPage, {}, ''),
  example('a true flag is written, a false one is not', SiteArticlePageReq, { curPage: 1, pageSize: 20, categoryId: '4', isTop: false, isPicture: true }, '08 01 10 14 1A 01 34 28 01'),
  example('a negative int32 takes ten bytes', CmsArticleDto, { top: -1 }, '68 FF FF FF FF FF FF FF FF FF 01'),
  example('int64 beyond 32 bits', CmsArticleDtoPage, { recordCount: 2 ** 32 }, '20 80 80 80 80 10'),
  example('an int64 above 2^31', HouseDetailDtoPage, { recordCount: 3_000_000_000 }, '20 80 BC C1 96 0B'),
  example('a negative int64', CmsSpecialPri, { categoryId: -1 }, '08 FF FF FF FF FF FF FF FF FF 01'),
  example('a double', LandEnvironment, { envTemperature: 21.5 }, '11 00 00 00 00 00 80 35 40'),
  example('a negative double', LandEnvironment, { envTemperature: -3.25 }, '11 00 00 00 00 00 00 0A C0'),
  example('bytes are Base64 in the plain record', FileHash, { hashMd5: 'AQL/' }, '0A 03 01 02 FF'),
  example('text is UTF-8', WorkMsgNoticeReq, { messageTitle: '会' }, '3A 03 E4 BC 9A'),
  example('the text "0" is written', WorkMsgNoticeReq, { isFinish: '0' }, '4A 01 30'),
  example('a field number from 16 on takes two bytes', LandStatDto, { landContract: 5 }, 'B8 01 05'),
  example('an empty message inside another one is written', LandStatDto, { landOutput: { value: '' } }, '1A 00'),
  example('a date of 0 is written', CmsArticleDto, { publishDate: { seconds: 0, nanos: 0 } }, 'AA 01 00'),
  example('an empty total is written', CmsFilesDtoPage, { totalDto: { recordCount: 0 } }, '2A 00'),
  example('an empty row of a list is written', SiteArticlePageResList, { resultsList: [{ title: 't' }, {}, { articleId: 'a' }] }, '0A 03 0A 01 74 0A 00 0A 03 32 01 61'),
  example('the texts of a list are written one by one', CmsFilesKeyList, { fileIdList: ['a', '', 'b'] }, '0A 01 61 0A 00 0A 01 62'),
  example('the numbers of a list are packed', CmsCategoryKeyList, { categoryIdList: [3, 300] }, '0A 03 03 AC 02'),
  example('zeros of a packed list are kept', CommentResult, { operatingCapacityList: [0, 0, 0], agree: 0 }, '32 03 00 00 00'),
  example('a map', CustomEnumValueMap, { valuesMap: [[1, { value: 'a' }], [2, { value: 'b' }]] }, '0A 07 08 01 12 03 0A 01 61 0A 07 08 02 12 03 0A 01 62'),
  example('a map with texts as keys', TddpSupplyInfoMap, { changefieldsMap: [['a', { value: 'AQ==' }]] }, '0A 08 0A 01 61 12 03 12 01 01'),
  example('fields are written in the order of the schema, not of their numbers', XyItem, { subjectName: 'a', userId: { value: 'u' } }, 'FA 01 03 0A 01 75 12 01 61'),
  example('the end date of a drawdown is written before the period, although the end date has the higher field number', XyItemLoan, { loanStartDate: { seconds: 1 }, loanEndDate: { seconds: 2 }, loanPeriod: 12 }, '2A 02 08 01 5A 02 08 02 30 0C'),
  example('files are written before the audit, although files have the higher field number', BankStartRemoveDto, { files: {}, audit: { result: 'agree' } }, '2A 00 22 07 12 05 61 67 72 65 65'),
  example('a list whose own name ends in List', fxjzSzListRes, { szFarm: 'a', farmListList: [{}, {}] }, '2A 01 61 32 00 32 00'),
  example('a gap in the field numbers', CountryLineChart, { villageName: 'a', ageMin: 1 }, '12 01 61 20 01'),
]

/** Messages that are easily confused, mostly those for a request and its reply: their fields are similar, but have different numbers or types. */
const crossedNames = [
  example('a villager in a request', CountryFarmer, { status: '1' }, 'AA 01 01 31'),
  example('a villager in a reply', CountryFarmerDto, { status: '1' }, 'B2 01 01 31'),
  example('an article in a request', CmsArticle, { creator: 'a' }, 'BA 01 01 61'),
  example('an article in a reply', CmsArticleDto, { creator: 'a' }, 'C2 01 01 61'),
  example('a site in a request', CmsSite, { creator: 'a' }, 'C2 01 01 61'),
  example('a site in a reply', CmsSiteDto, { creator: 'a' }, 'CA 01 01 61'),
  example('a library file in a request', CmsFiles, { checkDate: { seconds: 1 } }, 'A2 01 02 08 01'),
  example('a library file in a reply', CmsFilesDto, { checkDate: { seconds: 1 } }, 'B2 01 02 08 01'),
  example('a special category in a request', CmsSpecialCategory, { auditLevel: 'a' }, 'C2 01 01 61'),
  example('a special category in a reply', CmsSpecialCategoryDto, { auditLevel: 'a' }, 'D2 01 01 61'),
  example('an entry of the top list in a request', CmsTops, { type: 'a' }, '22 01 61'),
  example('an entry of the top list in a reply', CmsTopsDto, { type: 'a' }, '2A 01 61'),
  example('a category with a number as its id', CmsCategoryDto, { categoryId: 12 }, '08 0C'),
  example('a category with a text as its id', CmsCategorysStatDto, { categoryId: '12' }, '1A 02 31 32'),
  example('a dictionary entry in a request', DictEntry, { dictCode: 'a' }, '1A 01 61'),
  example('a dictionary entry in a reply', DictEntryDto, { dictCode: 'a' }, '12 01 61'),
  example('a notice in a request', WorkMsgNotice, { groupsList: [{ value: 'g' }] }, '6A 03 0A 01 67'),
  example('a notice in a reply', WorkMsgNoticeDto, { createRealName: 'a' }, '6A 01 61'),
  example('an application for leave in a request', WorkMsgLeave, { returnReason: 'a' }, '62 01 61'),
  example('an application for leave in a reply', WorkMsgLeaveDto, { returnReason: 'a' }, '72 01 61'),
  example('a nickname in a request', UserReq, { nickName: 'a' }, '12 01 61'),
  example('a nickname in a reply', UserRes, { nickName: 'a' }, '1A 01 61'),
  example('a village in a request', CountryVillageBase, { villageId: 'v', picUrl: 'a' }, '0A 01 76 BA 01 01 61'),
  example('a village in a reply', CountryVillageBaseDto, { villageId: { value: 'v' }, picUrl: 'a' }, '0A 03 0A 01 76 C2 01 01 61'),
  example('a village picture in a request', CountryVillageImage, { createRealName: 'a' }, '42 01 61'),
  example('a village picture in a reply', CountryVillageImageDto, { createRealName: 'a' }, '52 01 61'),
  example('a committee member in a request', CountryPartyCommittee, { partyMoney: '0', branchId: '2' }, '72 01 30 82 01 01 32'),
  example('a committee member in a reply', CountryPartyCommitteeDto, { partyMoney: '0', code: '2' }, '72 01 30 82 01 01 32'),
  example('a committee member of the older schema', older.CountryPartyCommitteeDto, { partyMoney: 21.5 }, '71 00 00 00 00 00 80 35 40'),
  example('a soil measurement in a request', LandEnvironment, { envDampness: 21.5 }, '19 00 00 00 00 00 80 35 40'),
  example('a soil measurement in a reply', LandEnvironmentDto, { envTemperature: 21.5 }, '19 00 00 00 00 00 80 35 40'),
  example('an attachment in a request', LandFile, { createRealName: 'x' }, '4A 01 78'),
  example('an attachment in a reply', LandFileDto, { createRealName: 'x' }, '5A 01 78'),
  example('a registered person in a request', YqPerson, { registerType: 4 }, 'B0 01 04'),
  example('a registered person in a reply', YqPersonDto, { registerType: 4 }, 'C8 01 04'),
  example('a vaccination in a request', YqInoculation, { remark: 'a' }, '4A 01 61'),
  example('a vaccination in a reply', YqInoculationDto, { remark: 'a' }, '62 01 61'),
  example('a travel report in a request', YqReportLog, { reportState: 1 }, '58 01'),
  example('a travel report in a reply', YqReportLogDto, { reportState: 1 }, '70 01'),
  example('a loan item in a reply', XyItemDto, { subjectName: 'a', userId: { value: 'u' } }, '12 03 0A 01 75 1A 01 61'),
  example('an appraisal in a request', XyItemComment, { createDate: { seconds: 1 }, meetResult: true }, '20 01 32 02 08 01'),
  example('an appraisal in a reply', XyItemCommentDto, { createDate: { seconds: 1 }, meetResult: true }, '22 02 08 01 28 01'),
  example('an appraiser\'s answers in a request', XyItemCommentRecord, { haveAgree: '00' }, '62 02 30 30'),
  example('an appraiser\'s answers in a reply', XyItemCommentRecordDto, { haveAgree: '00' }, '6A 02 30 30'),
  example('a repayment plan in a request', XyItemRefund, { refundAmout: 5 }, '28 05'),
  example('a repayment plan in a reply', XyItemRefundDto, { refundAmout: { value: '5' } }, '2A 03 0A 01 35'),
  example('a subsidy record in a request', SaveBonusReq, { gdNoOther: '1' }, '62 01 31'),
  example('a subsidy record in a reply', UpdateBonusRes, { gdNoOther: '1' }, '7A 01 31'),
  example('a sum of subsidies as a number', AllCodeStatisticsRes, { bonusMoneyCount: 300 }, '18 AC 02'),
  example('a sum of subsidies as text', CodeStatisticsByAreaRes, { bonusMoneyCount: '300' }, '1A 03 33 30 30'),
  example('a query with the area before the year', BonusDetailStaticReq, { area: '99', year: '2020' }, '0A 02 39 39 12 04 32 30 32 30'),
  example('a query with the year before the area', PeopleDetailReq, { area: '99', year: '2020' }, '0A 04 32 30 32 30 12 02 39 39'),
  example('a bank card for farm subsidies', AddPersonMessageReq, { realName: 'a' }, '0A 01 61'),
  example('a bank card for one-card payments', yktapp.AddPersonMessageReq, { realName: 'a' }, '12 01 61'),
  example('the price of new goods', AddProductInfoReq, { productPrice: '12.50' }, '52 05 31 32 2E 35 30'),
  example('the price of edited goods', UpdateProductInfoReq, { productPrice: 12.5 }, '51 00 00 00 00 00 00 29 40'),
  example('an order in a request', XccsOrderInfo, { productUserId: 'a' }, '6A 01 61'),
  example('an order in a reply', XccsOrderInfoDto, { productUserId: 'a' }, '82 01 01 61'),
  example('a payment in a request', PayLog, { amount: 12.5 }, '19 00 00 00 00 00 00 29 40'),
  example('a payment in a reply', PayLogDto, { amount: 12.5 }, '21 00 00 00 00 00 00 29 40'),
  example('an address in a request', XccsAddress, { longitude: 107.5 }, '61 00 00 00 00 00 E0 5A 40'),
  example('an address in a reply', XccsAddressDto, { code: '200' }, '62 03 32 30 30'),
  example('a followed user in a request', XccsPeopleRelationship, { createTime: 'a' }, '3A 01 61'),
  example('a followed user in a reply', XccsPeopleRelationshipDto, { createTime: { seconds: 1 } }, '3A 02 08 01'),
  example('a land offer in a request', TddpSupplyInfo, { landState: '2', receiveUserId: 'u' }, '72 01 32 9A 01 01 75'),
  example('a land offer in a reply', TddpSupplyInfoDto, { landState: '2', receiveUserId: 'u' }, '92 01 01 32 9A 01 01 75'),
  example('a cooperative in a request', CollectiveEconomy, { termDate: 'a' }, 'A2 02 01 61'),
  example('a cooperative in a reply', CollectiveEconomyDto, { term: 'a' }, 'B2 02 01 61'),
  example('a shareholder in a request', CollectiveShare, { totalShares: 2.5 }, '51 00 00 00 00 00 00 04 40'),
  example('a shareholder in a reply', CollectiveShareDto, { totalShares: '2.5' }, '52 03 32 2E 35'),
  example('second-hand goods in a request', ServiceGoodsSupply, { serviceImage: 'a' }, '5A 01 61'),
  example('second-hand goods in a reply', ServiceGoodsSupplyDto, { serviceImage: 'a' }, '7A 01 61'),
  example('a travel site in a request', TravelSite, { picUrl: 'a' }, '9A 01 01 61'),
  example('a travel site in a reply', TravelSiteDto, { picUrl: 'a' }, 'AA 01 01 61'),
  example('a room in a request', TravelRoom, { picUrl: '/a' }, '4A 02 2F 61'),
  example('a room in a reply', TravelRoomDto, { picUrl: '/a' }, '52 02 2F 61'),
  example('a review in a request', TravelComment, { status: 2 }, '40 02'),
  example('a review in a reply', TravelCommentDto, { status: 2 }, '50 02'),
  example('a house offer in a request', FlsSupplyInfo, { roomImage: 'a' }, '62 01 61'),
  example('a house offer in a reply', FlsSupplyInfoDto, { roomImage: 'a' }, '82 01 01 61'),
  example('a wanted house in a request', FlsHomeDemand, { receiveUserId: 'u' }, '52 01 75'),
  example('a wanted house in a reply', FlsHomeDemandDto, { receiveUserId: 'u' }, '72 01 75'),
  example('a change of a group, with the members before the group', CountryPersonsGroups, { farmerList: [{ userId: 'u' }], groupId: { value: 'g' } }, '0A 03 1A 01 75 12 03 0A 01 67'),
]

/** Requests as the app's pages send them, except the land transfer: no method uses LandChangeInfo. */
const asScreensSendThem = [
  example('the first page of villagers', CountryFarmerReq, { curPage: 1, pageSize: 20 }, '08 01 10 14'),
  example('villagers to delete', CountryFarmerKeyList, { farmerIdList: [{ value: 'a' }, { value: 'b' }], liveType: 0 }, '0A 03 0A 01 61 0A 03 0A 01 62'),
  example('the pictures of a village', CountryVillageImageReq, { countryvillageimagedto: { area: 'a' } }, '1A 03 12 01 61'),
  example('a crop', LandPlant, { plantName: 'a', year: 2021, landlId: { value: 'b' } }, '12 03 0A 01 62 28 E5 0F 42 01 61'),
  example('a land transfer', LandChangeInfo, { isGroup: true, isBonus: true, contractArea: { value: '' } }, '48 01 52 00 70 01'),
  example('travel sites that do not belong to another site', TravelSiteReq, { curPage: 1, pageSize: 20, mainType: 1, parentId: { value: '' } }, '08 01 10 14 18 01 4A 00'),
  example('an order in the fresh-food shop', XccsOrderInfoDtoList, { resultsList: [{ orderId: 'a', orderType: '1', orderRemark: 'b', receiveAddress: 'c', linkName: 'd', phone: '2' }] }, '0A 16 32 01 61 6A 01 31 92 01 01 62 C2 01 01 63 CA 01 01 64 D2 01 01 32'),
]

describe.each([['encoding', rules], ['encodes a message with its own field numbers and types', crossedNames], ['encodes a request of the app', asScreensSendThem]])('%s', (_, examples) => {
  it.each(examples)('%s', (_, type, record, bytes) => {
    const message = fromObject(type, record)
    expect(toHex(message.serializeBinary())).toBe(bytes)
    expect(type.deserializeBinary(fromHex(bytes)).toObject()).toEqual(message.toObject())
  })
})

describe('unusual bytes and values', () => {
  it.each<Example>([
    ['a list whose numbers are not packed', CmsCategoryKeyList, { categoryIdList: [3, 300] }, '08 03 08 AC 02'],
    ['fields in any order', CmsArticleReq, { categoryId: '3', curPage: 1, pageSize: 5 }, '18 05 10 01 0A 01 33'],
    ['a message with an unknown field', older.LandDetailDto, { landName: 'a' }, 'C2 01 01 78 3A 01 61'],
    ['a map entry without key and value', TddpSupplyInfoMap, { changefieldsMap: [['', {}]] }, '0A 00'],
    ['a nested message that occurs twice: the second one replaces the first', LandDetailDto, { plantDate: { nanos: 2, seconds: 0 } }, '9A 01 02 08 01 9A 01 02 10 02'],
  ])('decodes %s', (_, type, record, bytes) => {
    expect(type.deserializeBinary(fromHex(bytes)).toObject()).toEqual(fromObject(type, record).toObject())
  })

  it('does not encode a field whose value is -0, just as for 0', () => {
    expect(fromObject(LandEnvironment, { envTemperature: -0 }).serializeBinary()).toHaveLength(0)
  })

  it('keeps the zeros at the end of a decimal such as "1500.00"', () => {
    const price = fromObject(LandChangeInfo, { contractPrice: { value: '1500.00' } }).serializeBinary()
    expect(LandChangeInfo.deserializeBinary(price).toObject().contractPrice).toEqual({ value: '1500.00' })
  })
})
