import { accounts } from '../users'

/** Adds the author's current portrait to a posting. */
export function withPortrait<Row extends { createUserId: string }>(posting: Row) {
  return { ...posting, picUrl: accounts.peek(posting.createUserId)?.picUrl }
}
