/*
 * Tests the rules for postings of jobs, used goods and idle people: who may change one, who sees
 * its private fields, and which changes of state are allowed. Calls go through real clients of a
 * started platform, while expected values are read straight from its tables. All tests share that
 * one platform, so it is reset before each of them. `test4` is the author of the postings used
 * here, and `test5` is somebody else.
 */
import { BmfwPromiseClient, ServiceGoodsSupply, ServiceGoodsSupplyReq, ServiceOperation, ServicePerson, ServicePersonReq, ServiceWork, ServiceWorkReq } from '@proto/bmfw'
import { fromObject } from '@proto/runtime'
import { StringValue } from '@proto/types'
import { afterAll, beforeEach, expect, it } from 'vitest'
import { startPlatform } from '../testing'
import { goods } from './goods'
import { idlePeople } from './idle-people'
import { contacts, jobs } from './jobs'

const { as, platform, close } = await startPlatform()
beforeEach(() => platform.reset())
afterAll(close)

const poster = () => as('test4', BmfwPromiseClient)
const stranger = () => as('test5', BmfwPromiseClient)

it('refuses changes to other people\'s postings', async () => {
  const [job, thing, person] = [jobs.all[0]!, goods.all[0], idlePeople.all[0]!]
  // A contact that belongs to `test4` must exist before the stranger tries to delete one. It uses
  // the last job because contacting one's own job stores no contact.
  await poster().addServiceOperation(ServiceOperation.from({ relationId: jobs.all.at(-1)!.workId }))
  const attempts = await Promise.allSettled([
    stranger().saveServiceWork(fromObject(ServiceWork, job)),
    stranger().updateServiceWork(ServiceWork.from({ workId: job.workId, workState: '1' })),
    stranger().updateServiceGoodsSupply(fromObject(ServiceGoodsSupply, { ...thing, goodsStatus: '' })),
    stranger().saveServicePerson(fromObject(ServicePerson, person)),
    stranger().updateServicePerson(ServicePerson.from({ personId: person.personId, personState: '2' })),
    stranger().deleteServicePerson(StringValue.of(person.personId)),
    stranger().deleteServiceOperation(StringValue.of(contacts.all[0]!.operationId)),
  ])
  // Code 7 is gRPC's PERMISSION_DENIED. A call that succeeds has no `reason`, so it fails the
  // comparison.
  expect(attempts).toMatchObject(attempts.map(() => ({ reason: { code: 7 } })))
})

it('shows the identity number in a posting only to its author', async () => {
  const { personId, idCard } = idlePeople.all[0]!
  const page = await stranger().findServicePersonPage(new ServicePersonReq())
  // The set holds one blank only if every row on the page is blank. An empty page would give an
  // empty set and fail too.
  expect(new Set(page.toObject().resultsList.map(person => person.idCard))).toEqual(new Set(['']))
  expect((await stranger().findServicePersonById(StringValue.of(personId))).getIdCard()).toBe('')
  expect((await poster().findServicePersonById(StringValue.of(personId))).getIdCard()).toBe(idCard)
})

it('shows phone and address of a closed posting only to its author', async () => {
  // Relies on the seeds: row 2 of each table must be a closed posting by `test4`.
  const [{ workId }, { goodsSupplyId }, { personId, issuePhone, address }] = [jobs.all[2]!, goods.all[2]!, idlePeople.all[2]!]
  const read = async (client: BmfwPromiseClient) => (await Promise.all([
    client.findServiceWorkById(StringValue.of(workId)),
    client.findServiceGoodsSupplyById(StringValue.of(goodsSupplyId)),
    client.findServicePersonById(StringValue.of(personId)),
  ])).map(reply => reply.toObject())
  // One `address` is expected from all three services, so the seeds must give row 2 the same
  // address in each table.
  expect(await read(poster())).toMatchObject([{ issuePhone, workAddress: address }, { issuePhone, address }, { issuePhone, address }])
  expect(await read(stranger())).toMatchObject([{ issuePhone: '', workAddress: '' }, { issuePhone: '', address: '' }, { issuePhone: '', address: '' }])
  const page = await stranger().findServiceGoodsSupplyPage(ServiceGoodsSupplyReq.from({ goodsStatus: '1,2' }))
  expect(page.toObject().resultsList.map(thing => thing.issuePhone)).toEqual(['', ''])
})

it('still shows phone and address of an ended job to those who contacted its author before, and refuses new contacts', async () => {
  const { workId, issuePhone, workAddress } = jobs.all[0]!
  const contact = ServiceOperation.from({ relationId: workId, actionType: '1' })
  // Must come before the job ends, because a first contact with an ended job is refused.
  await stranger().addServiceOperation(contact)
  await poster().updateServiceWork(ServiceWork.from({ workId, workState: '1' }))
  expect((await stranger().findServiceWorkById(StringValue.of(workId))).toObject()).toMatchObject({ issuePhone, workAddress })
  // The repeated contact finds the earlier record and succeeds, whereas `test3` has none and gets
  // code 9, FAILED_PRECONDITION.
  expect((await stranger().addServiceOperation(contact)).getCode()).toBe('200')
  await expect(as('test3', BmfwPromiseClient).addServiceOperation(contact)).rejects.toMatchObject({ code: 9 })
})

it('marks goods as sold without changing their other fields, and refuses to put them on sale again', async () => {
  // The copy keeps the expected values independent of the row that the update changes.
  const before = structuredClone(goods.all[0])!
  const move = (goodsStatus: string) => poster().updateServiceGoodsSupply(ServiceGoodsSupply.from({ goodsSupplyId: before.goodsSupplyId, goodsStatus }))
  await move('1')
  expect(goods.all[0]).toEqual({ ...before, goodsStatus: '1', modifyDate: expect.anything() })
  await expect(move('0')).rejects.toMatchObject({ code: 9 })
})

it('lists a job only once among those that the user has contacted, even after a second contact', async () => {
  const contact = ServiceOperation.from({ relationId: jobs.all[0]!.workId, actionType: '1' })
  await stranger().addServiceOperation(contact)
  await stranger().addServiceOperation(contact)
  expect((await stranger().findServiceWorkPage(ServiceWorkReq.from({ type: 'look' }))).getRecordCount()).toBe(1)
})
