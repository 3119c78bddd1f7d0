/*
 * Describes three forms as data and passes them to `testStored`: the account and page to open, the
 * method that supplies a stored record, and the button and method that save it. The records mix
 * long texts with negative and fractional amounts.
 */
import { collectiveService } from '@proto/collective/service'
import { id, idCard, long, testStored, uuid } from '../stored-values'

const collective = '/pages/cooperation/villageProfile/stockManage/editPage'
const yuan = { value: '-12.5万' }

// Only the shareholder has `sent`, because its record holds texts where the request holds numbers:
// '.5' becomes 0.5 and '-3' becomes -3.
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
  'a shareholder': {
    as: 'test3',
    route: `${collective}/editStockManage?editId=${id}`,
    service: collectiveService,
    read: ['findCollectiveShareById', { shareId: uuid, realName: '王五', idCard, populationShares: '-3', groupedAgeShares: '0.125', totalShares: '1234567890.123456', shareCapital: '.5' }],
    save: ['保存', 'updateCollectiveShare'],
    sent: { populationShares: -3, groupedAgeShares: 0.125, totalShares: 1234567890.123456, shareCapital: 0.5 },
  },
})
