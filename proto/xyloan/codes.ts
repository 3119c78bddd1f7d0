/**
 * Codes of the guaranteed loans, and the texts that the app shows for them. Most comments name the field that
 * contains the codes.
 */
type Texts = Record<string, string>

/** `itemState`: the state of an application. Empty until it is submitted. */
export const itemState = {
  handedIn: '00',
  inApproval: '11',
  sentBack: '12',
  approved: '19',
  premiumReported: '21',
  premiumSentBack: '22',
  premiumAccepted: '29',
  disbursing: '31',
  disbursed: '39',
  repaid: '49',
  refused: '99',
} as const
export const itemStateText: Texts = {
  '00': '申请中',
  '11': '审批中',
  '12': '审批驳回',
  '19': '审批结束',
  '21': '缴费中',
  '22': '缴费驳回',
  '29': '缴费结束',
  '31': '放款中',
  '39': '放款结束',
  '49': '还款结束',
  '99': '结束',
}

/** `loanOpState` in replies: the state of a drawdown. */
export const drawdownState = { applied: '00', confirmed: '01', disbursed: '02' } as const
/** `loanOpState` in the request with which the bank reports a payout: whether the payout has succeeded. */
export const disbursementText: Texts = { '00': '放款完成', '01': '放款异常' }

/** `loanState`: whether a loan is still guaranteed. Empty until the bank has paid it out. */
export const loanState = { guaranteed: '00', released: '01' } as const
export const loanStateText: Texts = { '00': '在保', '01': '解保' }

/** `haveSettle` of a loan that has been repaid */
export const settled = '00'

/**
 * `haveRemoveRun`: the progress of a loan's release from the guarantee. Empty if no release has been requested, or if
 * the last one was rejected.
 */
export const haveRemoveRun = { running: '00', done: '01' } as const
export const haveRemoveRunText: Texts = { '00': '解保中', '01': '解保成功' }

/** `protectType`: the reason why a loan is released from the guarantee */
export const protectTypeText: Texts = { '00': '到期解保', '01': '提前解保', '02': '逾期解保', '03': '代偿解保' }

/** `afterState`: the state of a survey (保后调查) of how the borrower of a guaranteed loan is doing. */
export const afterState = { draft: '01', reported: '02', reviewed: '00' } as const
export const afterStateText: Texts = { '00': '审核结束', '01': '等待上报', '02': '等待审核' }

/** `suggestRiskLevel` and `confirmRiskLevel` of a survey */
export const riskLevels = ['正常', '关注', '预警', '代偿', '逾期']

/** The keys of the workflow's tasks: `taskdefinitionkey` of a task, and `auditType` of a review. */
export const taskKey = {
  infoAudit: 'userTask_InfoAudit',
  discuss: 'userTask_discuss',
  judge: 'userTask_judge',
  villageApproval: 'userTask_villageApproval',
  bankFirst: 'userTask_bankFirst',
  bankRecheck: 'userTask_bankRecheck',
  bankApproval: 'userTask_bankApproval',
  guaranteeFirst: 'userTask_guaranteeFirst',
  guaranteeApproval: 'userTask_guaranteeApproval',
  check: 'userTask_check',
  confirm: 'userTask_confirm',
  loan: 'userTask_loan',
  bankUpload: 'userTask_bankUpload',
  guaranteeRemove: 'userTask_guaranteeRemove',
  afterGuarantee: 'userTask_after_guarantee',
} as const
/** The titles of some tasks in the history of reviews. For all others, `surveyResult` of the review has the title. */
export const reviewTitle: Texts = {
  [taskKey.villageApproval]: '村长/村支书审核',
  [taskKey.bankFirst]: '银行初审',
  [taskKey.bankApproval]: '银行审批',
  [taskKey.guaranteeFirst]: 'Brenmark担保初审',
  [taskKey.guaranteeApproval]: 'Brenmark担保审批',
}

/** `processdefinitionkey` of the task with which an applicant pays the premium */
export const premiumProcess = 'xyloan_pay'

/**
 * `auditResult`, `checkResult`, `reviewresult` and the `result` of an Audit. `reject` sends a loan application back to
 * the applicant; `refuse` ends it.
 */
export const auditResult = { agree: 'agree', reject: 'reject', refuse: 'refuse' } as const
export const auditResultText: Texts = { agree: '同意', reject: '驳回', refuse: '否决' }

/** `haveAgree`: the opinion of a villager who appraises an applicant */
export const verdictText: Texts = { '00': '同意', '01': '复议', '02': '否决' }

/** `applySubject`: the kind of applicant. This field and those of the next four constants contain texts, not codes. */
export const applicant = { person: '个人', cooperative: '村集体经济合作社', enterprise: '企业' } as const

/** `paymentMethod` of an application, `refundType` of a repayment plan */
export const repaymentMethod = {
  interestFirst: '按月付息,到期一次性还本',
  atOnce: '一次性还款付息',
  annuity: '等额本息',
  other: '其它',
} as const

/** `assetType` of an applicant's asset */
export const asset = { house: '房产', car: '车', farm: '农业资产', machinery: '农机', collective: '集体资产' } as const

/** `manageType`: the sections of an applicant's operating data */
export const section = { basis: '经营基础', planting: '种养情况', situation: '经营情况', support: '惠农情况' } as const

/** `counterType` of a counter-guarantee */
export const counterGuarantee = { person: '自然人', company: '法人', collateral: '抵押物' } as const

/**
 * The documents of a loan, with their `fileCategory` and their names. The first number in `fileCategory` tells what a
 * document belongs to: 00 the application, 01 assets and operating data, 02 reviews, drawdowns, repayments and
 * releases, 03 surveys.
 */
export const loanFile = {
  accountBook: { category: 'IFTC_00_IFTC_01', text: '户口本' },
  peopleSpouseIdImg: { category: 'IFTC_00_IFTC_02', text: '配偶身份证' },
  marryImg: { category: 'IFTC_00_IFTC_03', text: '结婚证' },
  unmarriedImg: { category: 'IFTC_00_IFTC_04', text: '未婚证明' },
  businessLicense: { category: 'IFTC_00_IFTC_05', text: '营业执照' },
  villageCertify: { category: 'IFTC_00_IFTC_06', text: '村委会证明' },
  otherIDPhoto: { category: 'IFTC_00_IFTC_07', text: '征信报告及其他证件照' },
  financialReport: { category: 'IFTC_00_IFTC_08', text: '财务报告' },
  auditReport: { category: 'IFTC_00_IFTC_09', text: '审计报告' },
  basicAccount: { category: 'IFTC_00_IFTC_10', text: '基本账户' },
  bankFlow: { category: 'IFTC_00_IFTC_11', text: '银行流水' },
  bylaws: { category: 'IFTC_00_IFTC_12', text: '章程' },
  shareholderResolution: { category: 'IFTC_00_IFTC_13', text: '股东会决议' },

  valuation: { category: 'IFTC_01_IFTC_01', text: '估价证明(或估价报告书)' },
  houseCertificate: { category: 'IFTC_01_IFTC_02', text: '房产证' },
  otherAsset: { category: 'IFTC_01_IFTC_03', text: '其他资产证明' },
  landTransfer: { category: 'IFTC_01_IFTC_04', text: '土地流转合同' },
  agritainmentLicense: { category: 'IFTC_01_IFTC_05', text: '营业执照' },
  property: { category: 'IFTC_01_IFTC_06', text: '财产证明（年收入、经营流水等）' },
  operatingBankFlow: { category: 'IFTC_01_IFTC_07', text: '银行流水' },

  creditReport: { category: 'IFTC_02_IFTC_01', text: '征信报告' },
  investigationReport: { category: 'IFTC_02_IFTC_02', text: '调查报告' },
  loanReview: { category: 'IFTC_02_IFTC_03', text: '审查表' },
  loanApproval: { category: 'IFTC_02_IFTC_04', text: '审批表' },
  recommendation: { category: 'IFTC_02_IFTC_05', text: '推荐函' },
  otherReview: { category: 'IFTC_02_IFTC_06', text: '其他审核资料' },
  counterGuarantee: { category: 'IFTC_02_IFTC_07', text: '反担保合同' },
  settlement: { category: 'IFTC_02_IFTC_08', text: '结清证明' },
  guaranteeContract: { category: 'IFTC_02_IFTC_09', text: '保证合同' },
  loanContract: { category: 'IFTC_02_IFTC_10', text: '借款合同' },
  confirmation: { category: 'IFTC_02_IFTC_11', text: '确认函' },
  payment: { category: 'IFTC_02_IFTC_12', text: '缴费证明' },
  repayment: { category: 'IFTC_02_IFTC_13', text: '还款证明' },
  counterGuaranteeContract: { category: 'IFTC_02_IFTC_14', text: '反担保合同（初审）' },
  entrustedGuarantee: { category: 'IFTC_02_IFTC_15', text: '委托担保合同' },
  feeReceipt: { category: 'IFTC_02_IFTC_16', text: '收费凭证' },

  surveyFunds: { category: 'IFTC_03_IFTC_01', text: '项目运作和资金使用资料' },
  surveyFinance: { category: 'IFTC_03_IFTC_02', text: '企业财务资料' },
  surveyChanges: { category: 'IFTC_03_IFTC_03', text: '企业变化资料' },
  surveyCollateral: { category: 'IFTC_03_IFTC_04', text: '反担保物资料' },
  surveyMonitoring: { category: 'IFTC_03_IFTC_05', text: '项目监察资料' },
  surveySite: { category: 'IFTC_03_IFTC_06', text: '现场照片' },
  otherSurvey: { category: 'IFTC_03_IFTC_07', text: '其他资料' },
} as const
