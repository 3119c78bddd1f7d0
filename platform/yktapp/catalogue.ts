import { stableId } from '../ids'

export interface Organ { organId: string, organName: string }

export interface Item extends Organ {
  rebateParentId: string
  rebateParentName: string
  /** The first letter of `rebateParentName` in pinyin. */
  letter: string
  subItems: SubItem[]
}

export interface SubItem {
  rebateId: string
  rebateName: string
  bonusPeriod: string
  /** The amount per person in yuan. Undefined if it depends on land or animals. */
  standard?: number
  /** The ages at which people get the subsidy. */
  ages: [from: number, to: number]
  /** The state of each batch of payments, the earliest batch first. */
  batches: string[]
}

export const batchState = { issued: '已发放', issuing: '发放中', notIssued: '未发放' }
const { issued, issuing, notIssued } = batchState

function subItem(rebateName: string, bonusPeriod: string, batches: string[], more: Partial<SubItem> = {}): SubItem {
  return { rebateId: stableId('rebate', rebateName), rebateName, bonusPeriod, batches, ages: [22, 120], ...more }
}

function item(letter: string, rebateParentName: string, organName: string, subItems: SubItem[]): Item {
  return {
    letter,
    rebateParentId: stableId('rebateParent', rebateParentName),
    rebateParentName,
    organId: stableId('organ', organName),
    organName,
    subItems,
  }
}

/** The subsidies that the county pays to the villagers' bank cards (一卡通). */
export const items = [
  item('Z', '种粮农民补贴', '农业农村局', [
    subItem('小麦种植补贴', '年', [issued, issued]),
    subItem('玉米生产者补贴', '年', [issued, issuing]),
    subItem('大豆生产者补贴', '年', [issued]),
    subItem('杂粮种植补贴', '年', [notIssued]),
  ]),
  item('N', '农机作业补贴', '农业农村局', [
    subItem('深松整地作业补贴', '年', [issued]),
    subItem('秸秆还田作业补贴', '年', [issuing]),
  ]),
  item('X', '畜牧养殖补贴', '农业农村局', [
    subItem('能繁母猪补贴', '半年', [issued, issued]),
    subItem('肉牛养殖补贴', '年', [notIssued]),
  ]),
  item('T', '退耕还林补助', '林业局', [
    subItem('生态林补助', '年', [issued]),
    subItem('经济林补助', '年', [issued, notIssued]),
  ]),
  item('S', '森林生态效益补偿', '林业局', [subItem('公益林管护补助', '半年', [issued, issued], { standard: 400 })]),
  item('G', '高龄津贴', '民政局', [
    subItem('老年人高龄津贴', '月', [issued, issued, issued, issuing, notIssued], { standard: 70, ages: [75, 120] }),
  ]),
  item('J', '教育资助', '教育局', [
    subItem('寄宿生生活补助', '半年', [issued, issued], { standard: 625, ages: [7, 21] }),
    subItem('学前教育资助', '半年', [issued, issuing], { standard: 500, ages: [3, 6] }),
    subItem('职业教育补助', '年', [issued], { standard: 3000, ages: [18, 21] }),
  ]),
  item('S', '水库移民补助', '水利局', [subItem('移民直补资金', '季度', [issued, issued, issuing], { standard: 150, ages: [0, 120] })]),
]
