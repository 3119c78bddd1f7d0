/*
 * Lets users keep a list of addresses with a contact. The list is filtered by the caller's id, and
 * the handlers that take an id go through `own`, which checks the author before it hands out the
 * record.
 */
import type { XccsAddress } from '@proto/xccs'
import type { User } from '../users'
import { xccsService } from '@proto/xccs/service'
import { allowIf } from '../failure'
import { done, serve } from '../serve'
import { addresses, nameOf } from './records'
import { refusable, refuse } from './refusal'

const compact = (text: string) => text.replace(/\s/g, '')

function own(addressId: string, user: User) {
  const record = addresses.get(addressId)
  allowIf(record.createUserId === user.userId)
  return record
}

/** Stores an address. Empty fields keep their stored value, because the form does not have all fields. */
function save({ createDate: _, ...record }: XccsAddress.AsObject, user: User) {
  if (!record.linkName.trim() || !record.phone)
    refuse('请填写联系人和联系电话')
  // Clears the old default before the new one is stored, so a user has at most one. In the reverse
  // order, the new address would lose its mark too.
  if (record.defalutValue === '1')
    addresses.where({ createUserId: user.userId }).all.forEach(other => other.defalutValue = '0')
  return addresses.save({ ...record, createUserId: user.userId, createRealName: nameOf(user) })
}

export default serve(xccsService, {
  findXccsAddressList: (req, { user }) => addresses.where({ createUserId: user.userId }).list(req, {
    address: ({ area, address }, wanted) => [area + address, address].map(compact).includes(compact(wanted)),
  }),
  findXccsAddressById: ({ value }, { user }) => own(value, user),
  addXccsAddress: (req, { user }) => refusable(() => done(save({ ...req, addressId: '' }, user), '添加成功')),
  // `own` is evaluated first, so `save` runs only after the check of the stored author.
  updateXccsAddress: (req, { user }) => refusable(() => done(own(req.addressId, user) && save(req, user), '修改成功')),
  deleteXccsAddress: ({ value }, { user }) => done(addresses.delete(own(value, user).addressId), '删除成功'),
})
