/*
 * Fills the sections of a seeded loan application by calling the services as the applicant, so the
 * records take the same path as input from the app. What is saved depends on whether a person or
 * another kind of applicant applies; operating data and two counter-guarantees follow for both.
 */
import type { Item } from './records'
import { applicant, asset, counterGuarantee, loanFile, section } from '@codes/xyloan'
import { xyloanExtraService, xyloanService } from '@proto/xyloan/service'
import { at } from '../clock'
import { identityNumber } from '../identity-number'
import { big } from './money'
import { applicantOf, call, papers } from './play'
import { subjectOf } from './records'

/** Fills in the applicant's assets, operating data and counter-guarantees. Most amounts are in proportion to the requested loan. */
export function fillSections(item: Item) {
  const who = applicantOf(item)
  const { subjectId, subjectName, actualBusinessAddress: region, actualBusinessAddressMinute: street } = subjectOf(item)
  // Returns plain decimal text, as the requests expect: for a requested 50000, times(0.8) is
  // '40000'.
  const times = (factor: number) => big(item.applyAmount).times(factor).toFixed()
  // The method takes a list, so each asset is wrapped in a list of one, together with its papers.
  const saveAsset = (record: object, files: ReturnType<typeof papers>) => call(who, xyloanExtraService, 'saveSubjectAsset', { listList: [{ xysubjectasset: { subjectId, ...record }, files }] })

  // A person gets a house and farmland, any other applicant machinery and collective assets.
  if (item.applySubject === applicant.person) {
    saveAsset({ assetType: asset.house, houseArea: '96.5', marketVal: '320000', houseAddress: region, addressMinute: '幸福家园3号楼2单元401' }, papers(loanFile.houseCertificate))
    saveAsset({ assetType: asset.farm, ownLandArea: '12.6', ownLandYear: '30', greenhouseArea: '2.4', greenhouseNum: 3, annualIncome: times(0.8) }, papers(loanFile.property))
  }
  else {
    saveAsset({ assetType: asset.machinery, carType: '轮式拖拉机', carIdNo: '99-01268', marketVal: '86000' }, papers(loanFile.valuation))
    // This method of xyloanService takes the bare record, so the asset is saved without papers.
    call(who, xyloanService, 'saveXySubjectAsset', { subjectId, assetType: asset.collective, plantArea: times(1.5), productRawMaterialsVal: times(0.4) })
  }

  // The operating data consists of three records that differ in manageType. Only the third has
  // papers, so it goes through the method that accepts files.
  call(who, xyloanService, 'saveXySubjectManage', { subjectId, manageType: section.basis, industryType: '农林业生产', mainBusiness: '种养一体', manageYear: '6' })
  call(who, xyloanService, 'saveXySubjectManage', { subjectId, manageType: section.planting, plantType: '果类', plantSize: '果类50亩以下', farmType: '羊', farmSize: '羊500只以下' })
  call(who, xyloanExtraService, 'saveSubjectManageFileList', {
    listList: [{
      xysubjectmanage: { subjectId, manageType: section.situation, employPeopleNum: 3, distributionChannel: '下游客户群体稳定，有长期销售合同', annualProfits: times(0.5), agricultureProductInput: times(0.7) },
      files: papers(loanFile.operatingBankFlow),
    }],
  })

  const place = { subjectId, counterAddress: region, counterAddressDetail: street }
  // One guarantee by a person and one by collateral, each filling its own set of fields. The
  // collateral figures belong together: at a requested 100000 the market value is 100000, and the
  // pledge rate of 60 gives a pledge value of 60000. Change one and the others must follow.
  call(who, xyloanExtraService, 'saveSubjectCounterGuaranteeList', {
    listList: [
      {
        ...place,
        counterType: counterGuarantee.person,
        counterName: '周建华',
        counterIdCard: identityNumber('990121', '19790612', 431),
        counterSex: '男',
        counterAge: '47',
        counterMarriage: '已婚',
        counterPhone: '13900009001',
        counterWorkplace: '青禾镇中心小学',
        counterRelation: '其他',
        counterDuty: '连带责任保证',
        counterIncomeYear: '72000',
        counterCreditNormal: true,
      },
      {
        ...place,
        counterType: counterGuarantee.collateral,
        counterPledgeType: '抵押',
        counterName: subjectName,
        counterPledgeName: '果品冷库',
        counterPaperValue: times(1.2),
        counterMarketValue: times(1),
        counterPledgeRate: '60',
        counterPledgeValue: times(0.6),
        counterBuildDate: at('2019-05-06 12:00'),
        counterHaveRegister: true,
        counterBaseInfo: '砖混结构，设备完好',
      },
    ],
  })
}
