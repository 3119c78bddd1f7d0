import { accounts } from '../users'

/** A posting with the portrait that its author has today. */
export function withPortrait<Row extends { createUserId: string }>(posting: Row) {
  return { ...posting, picUrl: accounts.peek(posting.createUserId)?.picUrl }
}
