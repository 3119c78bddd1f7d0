export { createOnce, holdsSent } from './create-once'
export { askRefresh, onRefresh } from './refresh-flag'
export {
  accepted,
  findIfLost,
  goneText,
  isDone,
  mayHaveArrived,
  resendIfLost,
  startDeadline,
  tryFind,
  unlessEmpty,
} from './replies'
export { invalidateReads, loadedAt } from './stale-data'
export { storedRecord } from './stored-record'
export { type BatchDelete, useBatchDelete } from './use-batch-delete'
export { type Loaded, type ReadOptions, type Shown, useEdited, useLoaded } from './use-loaded'
export { type PagedList, type RecordPage, usePagedList } from './use-paged-list'
export { usePublish } from './use-publish'
export { useTicks } from './use-ticks'
export { Stop, stop, useWrite, type Write, type WriteOptions } from './use-write'
