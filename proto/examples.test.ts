import type { Message, MessageType, Partly } from '@proto/runtime'
import { CmsArticle, CmsArticleDto, CmsArticleDtoPage, CmsArticleReq, CmsCategoryDto, CmsCategoryKeyList, CmsCategorysStatDto, CmsFiles, CmsFilesDto, CmsFilesDtoPage, CmsFilesKeyList, CmsSite, CmsSiteDto, CmsSpecialCategory, CmsSpecialCategoryDto, CmsSpecialPri, CmsTops, CmsTopsDto, SiteArticlePageReq, SiteArticlePageResList } from '@proto/cms'
import { DictEntry, DictEntryDto } from '@proto/dict'
import { WorkMsgLeave, WorkMsgLeaveDto, WorkMsgNotice, WorkMsgNoticeDto, WorkMsgNoticeReq } from '@proto/message'
import { CustomEnumValueMap, FileHash } from '@proto/protobuf'
import { fromObject } from '@proto/runtime'
import { CommentResult, XyItem } from '@proto/xyloan'
import { CountryFarmer, CountryFarmerDto, CountryFarmerKeyList, CountryFarmerReq, CountryLineChart, CountryPartyCommittee, CountryPartyCommitteeDto, CountryPersonsGroups, CountryVillageBase, CountryVillageBaseDto, HouseDetailDtoPage, LandChangeInfo, LandDetailDto, LandEnvironment, LandEnvironmentDto, LandFile, LandFileDto, LandPlant, LandStatDto, UserReq, UserRes } from '@proto/zara'
import * as older from '@proto/zara-older'
import { describe, expect, it } from 'vitest'

/** What a message is, its class, its plain record, its bytes. */
type Example = [what: string, type: MessageType<any>, record: object, bytes: string]

function example<T extends Message>(what: string, type: MessageType<T>, record: Partly<ReturnType<T['toObject']>>, bytes: string): Example {
  return [what, type, record, bytes]
}

const toHex = (bytes: Uint8Array) => Buffer.from(bytes).toString('hex').replace(/..(?=.)/g, '$& ').toUpperCase()
const fromHex = (text: string) => new Uint8Array(Buffer.from(text.replaceAll(' ', ''), 'hex'))

const rules = [
  example('fields at their default are not written', CmsArticleReq, { categoryId: '3', curPage: 1, pageSize: 5, title: '' }, '0A 01 33 10 01 18 05'),
  example('an empty message has no bytes', CmsArticleDtoPage, {}, ''),
  example('a flag is written when true', SiteArticlePageReq, { curPage: 1, pageSize: 20, categoryId: '4', isTop: false, isPicture: true }, '08 01 10 14 1A 01 34 28 01'),
  example('a negative int32 takes ten bytes', CmsArticleDto, { top: -1 }, '68 FF FF FF FF FF FF FF FF FF 01'),
  example('int64 beyond 32 bits', CmsArticleDtoPage, { recordCount: 2 ** 32 }, '20 80 80 80 80 10'),
  example('int64 with its highest 32-bit digit set', HouseDetailDtoPage, { recordCount: 3_000_000_000 }, '20 80 BC C1 96 0B'),
  example('a negative int64', CmsSpecialPri, { categoryId: -1 }, '08 FF FF FF FF FF FF FF FF FF 01'),
  example('a double', LandEnvironment, { envTemperature: 21.5 }, '11 00 00 00 00 00 80 35 40'),
  example('a negative double', LandEnvironment, { envTemperature: -3.25 }, '11 00 00 00 00 00 00 0A C0'),
  example('bytes are Base64 in the plain record', FileHash, { hashMd5: 'AQL/' }, '0A 03 01 02 FF'),
  example('text is UTF-8', WorkMsgNoticeReq, { messageTitle: '会' }, '3A 03 E4 BC 9A'),
  example('the text "0" is written', WorkMsgNoticeReq, { isFinish: '0' }, '4A 01 30'),
  example('a number from 16 on has a longer tag', LandStatDto, { landContract: 5 }, 'B8 01 05'),
  example('a message that is set is written, also when empty', LandStatDto, { landOutput: { value: '' } }, '1A 00'),
  example('a date of zero is set', CmsArticleDto, { publishDate: { seconds: 0, nanos: 0 } }, 'AA 01 00'),
  example('an empty total is set', CmsFilesDtoPage, { totalDto: { recordCount: 0 } }, '2A 00'),
  example('an empty row counts', SiteArticlePageResList, { resultsList: [{ title: 't' }, {}, { articleId: 'a' }] }, '0A 03 0A 01 74 0A 00 0A 03 32 01 61'),
  example('texts of a list, each by itself', CmsFilesKeyList, { fileIdList: ['a', '', 'b'] }, '0A 01 61 0A 00 0A 01 62'),
  example('numbers of a list, packed', CmsCategoryKeyList, { categoryIdList: [3, 300] }, '0A 03 03 AC 02'),
  example('zeros of a packed list are kept', CommentResult, { operatingCapacityList: [0, 0, 0], agree: 0 }, '32 03 00 00 00'),
  example('a map', CustomEnumValueMap, { valuesMap: [[1, { value: 'a' }], [2, { value: 'b' }]] }, '0A 07 08 01 12 03 0A 01 61 0A 07 08 02 12 03 0A 01 62'),
  example('fields are written as declared, not by number', XyItem, { subjectName: 'a', userId: { value: 'u' } }, 'FA 01 03 0A 01 75 12 01 61'),
  example('a number left out of the count', CountryLineChart, { villageName: 'a', ageMin: 1 }, '12 01 61 20 01'),
]

const crossedNames = [
  example('a villager written', CountryFarmer, { status: '1' }, 'AA 01 01 31'),
  example('a villager read', CountryFarmerDto, { status: '1' }, 'B2 01 01 31'),
  example('an article written', CmsArticle, { creator: 'a' }, 'BA 01 01 61'),
  example('an article read', CmsArticleDto, { creator: 'a' }, 'C2 01 01 61'),
  example('a site written', CmsSite, { creator: 'a' }, 'C2 01 01 61'),
  example('a site read', CmsSiteDto, { creator: 'a' }, 'CA 01 01 61'),
  example('a library file written', CmsFiles, { checkDate: { seconds: 1 } }, 'A2 01 02 08 01'),
  example('a library file read', CmsFilesDto, { checkDate: { seconds: 1 } }, 'B2 01 02 08 01'),
  example('a special category written', CmsSpecialCategory, { auditLevel: 'a' }, 'C2 01 01 61'),
  example('a special category read', CmsSpecialCategoryDto, { auditLevel: 'a' }, 'D2 01 01 61'),
  example('a top entry written', CmsTops, { type: 'a' }, '22 01 61'),
  example('a top entry read', CmsTopsDto, { type: 'a' }, '2A 01 61'),
  example('a category by number', CmsCategoryDto, { categoryId: 12 }, '08 0C'),
  example('a category by text', CmsCategorysStatDto, { categoryId: '12' }, '1A 02 31 32'),
  example('a dictionary entry written', DictEntry, { dictCode: 'a' }, '1A 01 61'),
  example('a dictionary entry read', DictEntryDto, { dictCode: 'a' }, '12 01 61'),
  example('a notice written', WorkMsgNotice, { groupsList: [{ value: 'g' }] }, '6A 03 0A 01 67'),
  example('a notice read', WorkMsgNoticeDto, { createRealName: 'a' }, '6A 01 61'),
  example('a leave request written', WorkMsgLeave, { returnReason: 'a' }, '62 01 61'),
  example('a leave request read', WorkMsgLeaveDto, { returnReason: 'a' }, '72 01 61'),
  example('a nickname sent', UserReq, { nickName: 'a' }, '12 01 61'),
  example('a nickname answered', UserRes, { nickName: 'a' }, '1A 01 61'),
  example('a village written', CountryVillageBase, { villageId: 'v', picUrl: 'a' }, '0A 01 76 BA 01 01 61'),
  example('a village read', CountryVillageBaseDto, { villageId: { value: 'v' }, picUrl: 'a' }, '0A 03 0A 01 76 C2 01 01 61'),
  example('a committee member written', CountryPartyCommittee, { partyMoney: '0', branchId: '2' }, '72 01 30 82 01 01 32'),
  example('a committee member read', CountryPartyCommitteeDto, { partyMoney: '0', code: '2' }, '72 01 30 82 01 01 32'),
  example('a committee member of the older schema', older.CountryPartyCommitteeDto, { partyMoney: 21.5 }, '71 00 00 00 00 00 80 35 40'),
  example('a field reading written', LandEnvironment, { envDampness: 21.5 }, '19 00 00 00 00 00 80 35 40'),
  example('a field reading read', LandEnvironmentDto, { envTemperature: 21.5 }, '19 00 00 00 00 00 80 35 40'),
  example('an attachment written', LandFile, { createRealName: 'x' }, '4A 01 78'),
  example('an attachment read', LandFileDto, { createRealName: 'x' }, '5A 01 78'),
  example('members before their group', CountryPersonsGroups, { farmerList: [{ userId: 'u' }], groupId: { value: 'g' } }, '0A 03 1A 01 75 12 03 0A 01 67'),
]

const asScreensSendThem = [
  example('villagers, first page', CountryFarmerReq, { curPage: 1, pageSize: 20 }, '08 01 10 14'),
  example('villagers to delete', CountryFarmerKeyList, { farmerIdList: [{ value: 'a' }, { value: 'b' }], liveType: 0 }, '0A 03 0A 01 61 0A 03 0A 01 62'),
  example('a crop', LandPlant, { plantName: 'a', year: 2021, landlId: { value: 'b' } }, '12 03 0A 01 62 28 E5 0F 42 01 61'),
  example('a land transfer', LandChangeInfo, { isGroup: true, isBonus: true, contractArea: { value: '' } }, '48 01 52 00 70 01'),
]

describe.each([['rules of the wire', rules], ['names that cross', crossedNames], ['requests', asScreensSendThem]])('%s', (_, examples) => {
  it.each(examples)('%s', (_, type, record, bytes) => {
    const message = fromObject(type, record)
    expect(toHex(message.serializeBinary())).toBe(bytes)
    expect(type.deserializeBinary(fromHex(bytes)).toObject()).toEqual(message.toObject())
  })
})

describe('reading what others wrote', () => {
  it.each<Example>([
    ['numbers of a list, each by itself', CmsCategoryKeyList, { categoryIdList: [3, 300] }, '08 03 08 AC 02'],
    ['fields in any order', CmsArticleReq, { categoryId: '3', curPage: 1, pageSize: 5 }, '18 05 10 01 0A 01 33'],
    ['a field that the older schema lacks', older.LandDetailDto, { landName: 'a' }, 'C2 01 01 78 3A 01 61'],
    ['a message met twice: the later one, whole', LandDetailDto, { plantDate: { nanos: 2, seconds: 0 } }, '9A 01 02 08 01 9A 01 02 10 02'],
  ])('%s', (_, type, record, bytes) => {
    expect(type.deserializeBinary(fromHex(bytes)).toObject()).toEqual(fromObject(type, record).toObject())
  })

  it('keeps decimals as they are written', () => {
    const price = fromObject(LandChangeInfo, { contractPrice: { value: '1500.00' } }).serializeBinary()
    expect(LandChangeInfo.deserializeBinary(price).toObject().contractPrice).toEqual({ value: '1500.00' })
  })
})
