import { zaraService } from '@proto/zara/service'
import { pilotVillages } from '../county'
import { serve } from '../serve'

/** The dictionaries by code. Each entry is a code and a name, in the order of the app's pickers. */
const entries: Record<string, string> = {
  AAB003: '1 男, 2 女',
  AAB006: '01 户主, 02 配偶, 03 子, 04 女, 05 孙子女, 06 父亲, 07 母亲, 08 儿媳, 09 女婿, 10 兄弟姐妹, 99 其他',
  AAB007: '01 汉族, 02 蒙古族, 03 回族, 04 藏族, 05 满族, 06 维吾尔族, 07 苗族, 08 彝族, 09 壮族, 10 土家族, 99 其他',
  AAB008: '10 研究生, 20 大学本科, 30 大学专科, 40 中专, 60 高中, 70 初中, 80 小学, 90 学龄前或未上学',
  AAB011: '0 未婚, 1 已婚, 2 离异, 3 丧偶',
  AAB019: '1 是, 0 否',
  AAK033: '01 中共党员, 02 预备党员, 03 共青团员, 12 民主党派, 13 群众',
  identity_type: '01 党员, 02 村干部, 03 村民代表, 04 经营主体, 05 外出务工, 06 退役军人, 07 残疾人, 08 学生',
  has_job: '01 书记, 02 副书记, 03 组织委员, 04 宣传委员, 05 纪检委员, 06 村委会主任, 07 村委会副主任, 08 村委会委员',
  reward_supplement: '01 耕地地力补贴, 02 计划生育奖励, 03 高龄津贴, 04 退耕还林补助',
  message_type: 'meet_type 会议通知, active_type 活动通知, notice_type 工作通知',
  meet_type: '101 支部党员大会, 102 支部委员会, 103 党小组会, 104 党课, 105 村民代表大会',
  active_type: '201 主题党日, 202 志愿服务, 203 走访慰问, 204 文体活动',
  service_goods_type: '1 农机具, 2 家用电器, 3 家具, 4 交通工具, 5 其他',
  plant_type: '01 小麦, 02 玉米, 03 马铃薯, 04 荞麦, 05 胡麻, 06 苹果, 07 蔬菜, 08 中药材',
  land_grade: '1 一等地, 2 二等地, 3 三等地, 4 四等地, 5 五等地',
}

export interface Entry { dictCode: string, dictName: string }

/** Returns the entries of a dictionary, or none if the code is unknown. */
export function dictionary(code: string): Entry[] {
  if (code === 'test_village')
    return pilotVillages.map(({ code, name }) => ({ dictCode: code, dictName: name }))
  return (entries[code]?.split(', ') ?? []).map((entry) => {
    const [dictCode, dictName] = entry.split(' ') as [string, string]
    return { dictCode, dictName }
  })
}

/** Returns the name of an entry: `nameIn('plant_type', '02')` is "玉米". */
export function nameIn(dictionaryCode: string, entryCode: string) {
  return dictionary(dictionaryCode).find(entry => entry.dictCode === entryCode)?.dictName ?? ''
}

export default serve(zaraService, {
  findDictionary: ({ dictCode }) => ({ dictResList: dictionary(dictCode) }),
})
