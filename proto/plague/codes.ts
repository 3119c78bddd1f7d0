/**
 * Codes of the epidemic service, and the texts that the app shows for them. Each comment names the field that
 * contains the codes.
 */
type Texts = Record<string, string>

/** YqEnumsReq.enumsName: the names of the service's option lists. "perosnState" is the service's own spelling. */
export const optionList = { registerType: 'registerType', personState: 'perosnState' } as const

/** `gender` or `sex` of a person. For any other code the gender is unknown. */
export const genderText: Texts = { 1: '男', 2: '女' }

/** `age` in a query: the minimum and the maximum age. */
export const ageRangeText: Texts = { '18,30': '18-30岁', '31,40': '31-40岁', '41,50': '41-50岁', '50,120': '50岁以上' }

/** `registerType`: the app shows these texts until it has loaded the service's own list. 0 means no filter. */
export const registerTypeText: Texts = { 0: '不限', 1: '常住人口', 2: '来访人口', 3: '返村人口' }
/** `registerType` of visitors who are registered on the page "访客登记" (visitorsReport.vue) */
export const registeredVisitor = 4

/**
 * YqPerson.personType. `special`: people who need attention (重点关注), such as old people who live alone. `monitored`:
 * people in isolation or under observation (重点监测).
 */
export const personKind = { visitor: 1, special: 2, monitored: 3 } as const

/** YqPerson.personState of a monitored person during the isolation. */
export const personStateText: Texts = { 3: '居家隔离', 4: '重点监测', 5: '其他隔离' }
export const isolationEnded = 6

/** YqPersonReportRelDto.personType: whether a person in a travel report is a villager or a visitor. */
export const reportedPerson = { villager: 1, visitor: 2 } as const
export const reportedPersonText: Texts = { 1: '村民', 2: '访客' }

/** `reportType`: whether people return to the village or leave it */
export const reportType = { return: 1, leave: 2 } as const

/** `isPeer`: whether the people who return to the village travel together. */
export const travel = { together: 1, alone: 2 } as const

/** `tripType`: the means of transport. `tripNumber` is the train or flight number, or the licence plate of a car. */
export const transports = ['无', '自驾', '火车', '飞机', '客车']

/** YqReportLogDto.identityType */
export const reporter = { villager: 1, visitor: 2 } as const

/** `nowState`: whether the village has handled a report */
export const handling = { open: 0, done: 1 } as const

/** ReportDetail.type: who opens a report. The service marks the report as read only if the village opens it. */
export const reader = { reporter: 0, village: 1 } as const

/**
 * StatusResponse.code when the service refuses a person.
 * In replies of `addReportPerson`:
 * - `presence`: the person cannot return because they are already in the village, or cannot leave because
 *   they are not there.
 * - `villager`: the village's cadres must check the person first.
 *
 * In replies of `saveYqPerson`:
 * - `presence`: the visitor is already registered, or the village is not in this county.
 * - `villager`: the visitor is a villager.
 */
export const personRefusal = { presence: '501', villager: '502' } as const

/** YqClockFamilyDtoList.code if the user has not verified their identity (实名认证) */
export const noRealName = '400'

/** `isHelper`: whether the person has done the daily health clock-in (健康打卡) themselves, or somebody else for them */
export const clockedBy = { self: 1, helper: 2 } as const

/**
 * `flag` of a call that selects people by a list of ids. `only`: the people in the list, or everybody if the list is
 * empty. `allBut`: everybody except the people in the list.
 */
export const batchFlag = { allBut: 0, only: 1 } as const

/** `reportState` of a report that the village has not opened yet */
export const unread = 0

/** `clockResult`: whether the person was healthy at the daily health clock-in (健康打卡) */
export const clockResult = { normal: 1, abnormal: 2 } as const

/**
 * `inoculationResult` of a vaccination report: the last dose, or the reason why there was none. YqInoculationDetail
 * calls this field `inoculationTimes`.
 */
export const vaccinationResultText: Texts = { 1: '第一剂', 2: '第二剂', 3: '第三剂', 4: '有禁忌症', 5: '尚未安排' }

/** `inoculationState`: whether the village has confirmed a vaccination report */
export const vaccinationState = { reported: 1, confirmed: 2 } as const

/** InoculationPersonReq.personType. `floating`: people who live elsewhere. */
export const population = { all: 0, resident: 1, floating: 2 } as const

/**
 * InoculationPersonReq.type. `none` has two meanings: with `population.all`, people without a confirmed vaccination
 * report; with `population.resident`, residents who have reported that they are not vaccinated.
 */
export const vaccinationGroup = { complete: 1, unfinished: 2, none: 3, contraindicated: 4, notArranged: 5 } as const
