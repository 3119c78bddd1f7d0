import { batchFlag } from '@codes/plague'

interface Source<Row> {
  idOf: (row: Row) => string
  /**
   * The number of rows that match the current filters, including those that are not loaded. `Infinity` if the service
   * does not tell it.
   */
  total: () => number
  isShown: (row: Row) => boolean
  /** Whether a row that is not shown may be on a page that is not loaded yet. */
  mayFollow?: (row: Row) => boolean
}

/** The selection in a list that is loaded page by page: either single rows, or all rows with exceptions. */
export class BatchSelection<Row> {
  private fromAll = false
  /** If `fromAll` is true, the deselected rows, else the selected ones. */
  private marked = new Map<string, Row>()

  constructor(private source: Source<Row>) {}

  /**
   * The ids in `marked` that match the current filters. Other rows stay in `marked`, so that they count again when the
   * filter is changed back.
   */
  private get listedIds() {
    const { isShown, mayFollow } = this.source
    return [...this.marked].filter(([, row]) => isShown(row) || mayFollow?.(row)).map(([id]) => id)
  }

  get count() {
    return this.fromAll ? Math.max(this.source.total() - this.listedIds.length, 0) : this.listedIds.length
  }

  get isAll() {
    return this.fromAll && !this.listedIds.length
  }

  set isAll(isAll: boolean) {
    this.fromAll = isAll
    this.marked.clear()
  }

  get caption() {
    if (this.count === Infinity)
      return this.isAll ? '已全选' : `已全选，${this.listedIds.length}人除外`
    return this.isAll ? `已选中${this.count}` : this.count ? `已选中${this.count}人` : '全选'
  }

  has(row: Row) {
    return this.marked.has(this.source.idOf(row)) !== this.fromAll
  }

  toggle(row: Row) {
    const id = this.source.idOf(row)
    if (!this.marked.delete(id))
      this.marked.set(id, row)
  }

  clear() {
    this.isAll = false
  }

  /** Forgets the rows for which `hasLeft` returns true, because they are no longer in the list on the server. */
  forget(hasLeft: (row: Row) => boolean) {
    this.marked.forEach((row, id) => hasLeft(row) && this.marked.delete(id))
  }

  /**
   * The selection in the service's format, or only `row` if it is given.
   * Returns undefined if nothing is selected: the service would treat an empty list as a selection of all people.
   */
  toSend(row?: Row) {
    if (row)
      return { flag: batchFlag.only, ids: [this.source.idOf(row)] }
    if (!this.count)
      return undefined
    return this.fromAll && this.marked.size
      ? { flag: batchFlag.allBut, ids: [...this.marked.keys()] }
      : { flag: batchFlag.only, ids: this.listedIds }
  }
}
