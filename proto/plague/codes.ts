/** Codes of the epidemic service, with the texts that screens show for them. */
type Texts = Record<string, string>

/** YqEnumsReq.enumsName: the option lists that the service keeps. */
export const optionList = { registerType: 'registerType', personState: 'perosnState' } as const

/** Any other code is unknown. */
export const genderText: Texts = { 1: '男', 2: '女' }

/** `age` of a query: the youngest and the oldest asked for. */
export const ageRangeText: Texts = { '18,30': '18-30岁', '31,40': '31-40岁', '41,50': '41-50岁', '50,120': '50岁以上' }

/** `registerType`, until the service's own list has arrived; 0 asks for everybody. */
export const registerTypeText: Texts = { 0: '不限', 1: '常住人口', 2: '来访人口', 3: '返村人口' }
/** `registerType` of visitors who register themselves */
export const registeredVisitor = 4

/** YqPerson.personType */
export const personKind = { visitor: 1, special: 2, monitored: 3 } as const

/** YqPerson.personState of somebody under key monitoring, while it lasts */
export const personStateText: Texts = { 3: '居家隔离', 4: '重点监测', 5: '其他隔离' }
export const isolationEnded = 6

/** YqPersonReportRelDto.personType: who stands on a report list */
export const reportedPerson = { villager: 1, visitor: 2 } as const
export const reportedPersonText: Texts = { 1: '村民', 2: '访客' }

/** `reportType` */
export const reportType = { return: 1, leave: 2 } as const

/** `isPeer`: how the people of a return report travel */
export const travel = { together: 1, alone: 2 } as const

/** `tripType`; the first needs no number. */
export const transports = ['无', '自驾', '火车', '飞机', '客车']

/** YqReportLogDto.identityType */
export const reporter = { villager: 1, visitor: 2 } as const

/** `nowState` */
export const handling = { open: 0, done: 1 } as const

/** ReportDetail.type: who looks. A report that the village has looked at is no longer unread. */
export const reader = { reporter: 0, village: 1 } as const

/** StatusResponse.code of `addReportPerson` and of a visitor's `saveYqPerson` */
export const personRefusal = { presence: '501', villager: '502' } as const

/** YqClockFamilyDtoList.code */
export const noRealName = '400'

/** `isHelper` */
export const clockedBy = { self: 1, helper: 2 } as const

/** `flag` of a batch: the listed ids (without any: everybody), or everybody but those */
export const batchFlag = { allBut: 0, only: 1 } as const

/** `reportState` of a report that the village has not opened yet */
export const unread = 0

/** `clockResult` */
export const clockResult = { normal: 1, abnormal: 2 } as const

/** `inoculationResult` of a vaccination report, which its review calls `inoculationTimes`: the dose reached, or why there was none */
export const vaccinationResultText: Texts = { 1: '第一剂', 2: '第二剂', 3: '第三剂', 4: '有禁忌症', 5: '尚未安排' }

/** `inoculationState` */
export const vaccinationState = { reported: 1, confirmed: 2 } as const

/** InoculationPersonReq.personType */
export const population = { all: 0, resident: 1, floating: 2 } as const

/** InoculationPersonReq.type */
export const vaccinationGroup = { complete: 1, unfinished: 2, none: 3, contraindicated: 4, notArranged: 5 } as const
