import type { Table } from './table'
import type { Account } from './users'
import { cast } from './cast'
import { daysAgo } from './clock'
import { areaName, isPilot, placeName } from './county'
import { Failure } from './failure'
import { people } from './people'
import { accountOf, accounts } from './users'

/**
 * The fields that name the author of a posting. `createUserName` is never the account's `userName`, because that may
 * be a phone number.
 */
export function postedBy({ userId, realName, nickName }: Account) {
  return { createUserId: userId, createUserName: realName || nickName }
}

/** Returns the posting with this id, or refuses the call if the user is not its author. */
export function ownPosting<Row extends { createUserId: string }>(postings: Table<Row>, id: string, user: Account) {
  const posting = postings.get(id)
  if (posting.createUserId !== user.userId)
    throw new Failure(7, '只能操作自己发布的信息')
  return posting
}

/** Hides the phone number and address of a closed posting from everybody but its author. */
export function shownPosting<Row extends { createUserId: string }>(posting: Row, state: string, user: Account): Row {
  const isShown = state === '0' || posting.createUserId === user.userId
  const hidden = isShown ? [] : ['issuePhone', 'address', 'workAddress'].filter(name => name in posting)
  return { ...posting, ...Object.fromEntries(hidden.map(name => [name, ''])) }
}

/**
 * Returns the new state `to`. `moves` lists the states that may follow each state, such as `{ 0: ['1', '2'] }`: any
 * other change is refused. An unchanged state is accepted, because the app may repeat a request.
 */
export function nextState(moves: Record<string, string[]>, from: string, to: string) {
  if (from !== to && !moves[from]?.includes(to))
    throw new Failure(9, '状态已变化，请刷新后重试')
  return to
}

/** Returns the request. Refuses the call if one of the named text fields is empty. */
export function complete<Req>(req: Req, ...names: (keyof Req)[]) {
  if (names.some(name => !String(req[name]).trim()))
    throw new Failure(3, '请填写完整的信息')
  return req
}

/**
 * Creates seed postings, the oldest first: for each of `ownStates` one by the villager "test4", then 45 open ones by
 * other people. `make` receives the fields that all kinds of postings share, and adds the others.
 */
export function seedPostings<Row>(
  ownStates: string[],
  make: (seed: ReturnType<typeof seedOf>, index: number) => Row,
): Row[] {
  const others = people.filter(person =>
    person.userId && person.age < 66 && isPilot(person.area) && !cast.some(part => part.person === person),
  )
  const authors = [
    ...ownStates.map(state => ({ account: accountOf('test4'), state })),
    ...Array.from({ length: 45 }, (_, index) => ({
      account: accounts.get(others[index * 37 % others.length]!.userId),
      state: '0',
    })),
  ]
  return authors.map(({ account, state }, index) => make(seedOf(account, state, (authors.length - index) * 0.7), index))
}

function seedOf(account: Account, state: string, age: number) {
  const person = people.find(({ userId }) => userId === account.userId)!
  return {
    state,
    person,
    address: `${placeName(person.area)}${Number(person.houseNo)}号`,
    common: {
      ...postedBy(account),
      issueName: account.realName,
      issuePhone: account.mobilePhone,
      village: areaName(person.area),
      createDate: daysAgo(age),
    },
  }
}
