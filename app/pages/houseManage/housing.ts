import type { FlsHomeDemandDto, FlsSupplyInfoDto } from '@proto/fls'
import { offerFlag, wishFlag } from '@codes/fls'
import { createOnce, holdsSent, usePublish } from '@kit/data'
import { timestampToTime } from '@kit/format'
import { mobile, required } from '@kit/forms'
import { pages } from '@kit/pages'
import { StatusResponse } from '@proto/fls'

export type Offer = FlsSupplyInfoDto.AsObject
export type Wish = FlsHomeDemandDto.AsObject
/** The codes for yes and no. "1" means yes in an offer of a house, but no in a request for one (`Wish`). */
export type Flag = typeof offerFlag | typeof wishFlag

export const boardRoute = '/pages/houseManage/index'
export const centreRoute = '/pages/houseManage/userCenter/index'
export const pageSize = 20

export const idOf = (row: Offer | Wish) => 'homeSupplyId' in row ? row.homeSupplyId : row.homeDemandId
export const offerYard = ({ haveYard }: Offer) => haveYard === offerFlag.yes ? '带院子' : '不带院子'
export const wishYard = ({ haveYard }: Wish) => (haveYard || wishFlag.yes) === wishFlag.yes ? '带有院子' : '没有院子'
export function yesOrNo(flag: Flag, yes: string, no: string) {
  return [{ value: flag.yes, label: yes }, { value: flag.no, label: no }]
}

export const postedAt = ({ createDate }: Offer | Wish) => createDate && `发布时间：${timestampToTime(createDate.seconds)}`

export const villageRules = () => [required('请输入村名字')]
export const phoneRules = (missing: string) => [required(missing), mobile('手机号码不正确')]

/** Publishes an offer of a house or a request for one, then opens the list of all posts. */
export function usePosting(action: () => Promise<unknown>, message: string) {
  return usePublish(action, { message, then: () => pages.relaunch(boardRoute) })
}

/**
 * Returns `post(record, send)`, which publishes a record only once. After a lost reply it searches for the record in
 * the user's own posts (`findOwn`).
 */
export function postOnce<Row extends Offer | Wish>(findOwn: () => Promise<{ toObject: () => { resultsList: Row[] } }>) {
  return createOnce(async (sent: Partial<Row>, since) => {
    const { resultsList } = (await findOwn()).toObject()
    return resultsList.filter(holdsSent(sent, since)).map(idOf)
  }, () => new StatusResponse(), { isFinal: true })
}
