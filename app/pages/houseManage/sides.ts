/*
 * Gives both sides of a lease the same shape, so that a component can take `owner` or `tenant` and
 * use its codes, texts and calls without asking which one it has. `Side` is the union of the two:
 * a key that only one of them has cannot be read without narrowing the type first. Keep the codes
 * of a side with its own calls, as offers and requests are separate records with separate code
 * tables.
 */
import type { FlsRecord } from '@proto/fls'
import { offerFlag, offerState, offerStateText, wishFlag, wishState, wishStateText } from '@codes/fls'
import { flsPromiseClient } from '@packages/tavlo-core-app/clients'
import { FlsHomeDemand, FlsSupplyInfo } from '@proto/fls'
import { StringValue } from '@proto/types'

/**
 * The pages for owners and for tenants use the same components. `owner` and `tenant` contain what differs: texts,
 * codes and calls.
 */
export type Side = typeof owner | typeof tenant

export const owner = {
  flag: offerFlag,
  stateText: offerStateText,
  open: offerState.open,
  deal: { state: offerState.let, text: '租出去' },
  withdrawal: { state: offerState.withdrawn, text: '不出租了', told: '房屋租赁信息已成功取消，如需继续出租，请重新发布' },
  // Sends only the id and the new state, which is `deal.state` or `withdrawal.state` for the two
  // endings defined here.
  sendState: (homeSupplyId: string, roomState: string) =>
    flsPromiseClient.updateFlsSupplyInfo(FlsSupplyInfo.from({ homeSupplyId, roomState })),
  find: (id: string) => flsPromiseClient.findFlsSupplyInfoById(StringValue.of(id)),
  sendRecord: (record: FlsRecord) => flsPromiseClient.addFlsRecord(record),
  record: {
    route: '/pages/houseManage/leaseEdit',
    title: '出租记录',
    marksParty: true,
    name: { label: '租房人的姓名', placeholder: '请输入租房人姓名' },
    phone: { label: '租房人的电话号码', placeholder: '请输入租房人电话' },
    village: '乡村名称',
    areaUnit: 'm2',
    remark: { label: '备注', placeholder: '请填写备注' },
    // Shows the day as it was received, while `tenant` shortens it.
    day: (text: string) => text,
  },
}

export const tenant = {
  flag: wishFlag,
  stateText: wishStateText,
  open: wishState.open,
  deal: { state: wishState.rented, text: '我已经租到了' },
  withdrawal: { state: wishState.withdrawn, text: '不租了', told: '房屋租赁信息已成功取消，如果还想租房，请重新发布' },
  sendState: (homeDemandId: string, roomState: string) =>
    flsPromiseClient.updateFlsHomeDemand(FlsHomeDemand.from({ homeDemandId, roomState })),
  find: (id: string) => flsPromiseClient.findFlsHomeDemandById(StringValue.of(id)),
  // Takes the same `FlsRecord` as the owner's side but goes to another call, so the two are not
  // interchangeable.
  sendRecord: (record: FlsRecord) => flsPromiseClient.saveFlsRecord(record),
  record: {
    route: '/pages/houseManage/recordEdit',
    title: '记录',
    marksParty: false,
    name: { label: '房东的姓名', placeholder: '请输入房东姓名' },
    phone: { label: '房东的电话号码', placeholder: '请输入房东电话' },
    village: '乡村名称或地址',
    areaUnit: '㎡',
    remark: { placeholder: '备注' },
    // Keeps the date and drops a time: "2024-08-05 10:30:00" becomes "2024-08-05".
    day: (text: string) => text.slice(0, 10),
  },
}
