import { expect, it } from 'vitest'
import { addRequest, comparable, formFrom, updateRequest } from './release-form'

const traced = formFrom({ productName: '霜降雪梨', categoryBatchId: '1', productSourceId: '2', traceType: '施肥' })

it('names no trace batch for goods whose seller has chosen one, and then "否" for 是否溯源', () => {
  const form = { ...traced, hasBatch: '0' }
  expect(addRequest(traced).toObject()).toMatchObject({ categoryBatchId: '1', sourceId: '2', traceType: '施肥' })
  expect(addRequest(form).toObject()).toMatchObject({ categoryBatchId: '', sourceId: '', traceType: '' })
  expect(updateRequest('3', form).toObject()).toMatchObject({ categoryBatchId: '', productSourceId: '', traceType: '' })
  // After a lost reply, the stored goods must be recognised.
  expect(comparable(form)).toEqual(comparable(formFrom({ productName: '霜降雪梨' })))
  // The answer must also survive in a draft.
  expect(formFrom(form).hasBatch).toBe('0')
})
