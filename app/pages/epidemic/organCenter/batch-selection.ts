import { batchFlag } from '@codes/plague'

interface Source<Row> {
  idOf: (row: Row) => string
  /** How many rows the list has under its present filters, loaded or not. */
  total: () => number
  isShown: (row: Row) => boolean
  /** Whether a row that is not shown may stand on a page that is still to come. */
  mayFollow?: (row: Row) => boolean
}

/** Rows chosen from a list of which only some pages are loaded: none, all, all but some, or only some. */
export class BatchSelection<Row> {
  private fromAll = false
  /** The rows that differ from the rest: left out of all, or chosen from none. */
  private marked = new Map<string, Row>()

  constructor(private source: Source<Row>) {}

  /** A mark outlasts a change of filters. But only who is on the list is chosen, or left out. */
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

  /** Whoever is known to have left the list. */
  forget(hasLeft: (row: Row) => boolean) {
    this.marked.forEach((row, id) => hasLeft(row) && this.marked.delete(id))
  }

  /**
   * The selection as the service reads it, or one row whatever is selected.
   * Nobody cannot be sent: to the service an empty list means everybody.
   */
  toSend(row?: Row) {
    if (row)
      return { flag: batchFlag.only, ids: [this.source.idOf(row)] }
    if (!this.count)
      return undefined
    return this.fromAll && this.marked.size ? { flag: batchFlag.allBut, ids: [...this.marked.keys()] } : { flag: batchFlag.only, ids: this.listedIds }
  }
}
