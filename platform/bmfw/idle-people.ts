/*
 * Serves the board where people offer their labour, and seeds it with sample postings. Reads go
 * through `shownTo`, which removes what the user may not see. Writes check ownership first and
 * then take the state from the stored row or from `moves`, so an edit can't slip past the rules
 * for changes of state.
 */
import type { ServicePersonReq } from '@proto/bmfw'
import type { Filters } from '../table'
import type { User } from '../users'
import { ownPostings, personState } from '@codes/bmfw'
import { ServicePersonDto } from '@proto/bmfw'
import { bmfwService } from '@proto/bmfw/service'
import { Failure } from '../failure'
import { isIdentityNumber } from '../identity-number'
import { complete, nextState, ownPosting, postedBy, seedPostings, shownPosting } from '../postings'
import { done, serve } from '../serve'
import { pageOf, table } from '../table'
import { withPortrait } from './portrait'

type Person = ServicePersonDto.AsObject

const talents = [
  ['瓦工,贴砖', '干了十几年，农闲时都有空。'],
  ['果树修剪,嫁接,打药', '自己家种着六亩苹果，剪枝、嫁接、疏花疏果都会，工具自带，本镇各村随叫随到，工钱好商量。'],
  ['做饭,照看老人', '有耐心，爱干净，白天都可以。'],
  ['开拖拉机,农机维修', '有农机驾驶证，小毛病自己能修。'],
  ['电焊,水电安装', ''],
  ['', '力气活都能干。'],
]

export const idlePeople = table('idlePeople', ServicePersonDto, () =>
  seedPostings(Object.values(personState), ({ common, state, address, person }, index) => {
    // The six talents repeat in turn, so index 7 gets the second. Some have an empty skill or
    // comment, which gives the pages such cases to show.
    const [skill, comment] = talents[index % talents.length]!
    return {
      ...common,
      address,
      skill,
      comment,
      personState: state,
      village: person.area,
      idCard: person.paperNumber,
      gender: Number(person.gender),
      age: person.age,
    }
  }))

/**
 * A posting can be closed and published again any number of times.
 */
const moves = { [personState.published]: [personState.closed], [personState.closed]: [personState.published] }

const filters: Filters<ServicePersonReq.AsObject, Person> = {
  village: 'equal',
  gender: 'equal',
  age: 'equal',
  personState: 'equal',
  createUserId: 'equal',
  // Both ends count: "30,40" matches the ages 30 and 40 as well as those between.
  brithSection({ age }, range) {
    const [youngest, oldest] = range.split(',').map(Number) as [number, number]
    return age >= youngest && age <= oldest
  },
}

/** Hides the identity number from everybody but the author, who needs it to edit the posting. */
function shownTo(user: User, person: Person) {
  // The number is blanked in a copy, so the row passed in keeps it.
  const shown = person.createUserId === user.userId ? person : { ...person, idCard: '' }
  return withPortrait(shownPosting(shown, person.personState, user))
}

export default serve(bmfwService, {
  findServicePersonPage(req, { user }) {
    const rows = req.type === ownPostings ? idlePeople.where({ createUserId: user.userId }) : idlePeople
    return pageOf(rows.find(req, filters, '-createDate').map(person => shownTo(user, person)), req)
  },

  findServicePersonById: ({ value }, { user }) => shownTo(user, idlePeople.get(value)),

  saveServicePerson(req, { user }) {
    // An edit keeps the stored state, so saving a closed posting doesn't publish it again. Only a
    // posting without an id starts as published, and it needs no check of ownership.
    const state = req.personId ? ownPosting(idlePeople, req.personId, user).personState : personState.published
    if (!isIdentityNumber(req.idCard))
      throw new Failure(3, '请输入正确的身份证号码')
    // The author and state come last so that they replace whatever the request contains.
    const person = { ...complete(req, 'issueName', 'issuePhone'), ...postedBy(user), personState: state }
    return done(idlePeople.save(person, ['skill', 'comment']))
  },

  updateServicePerson(req, { user }) {
    const state = ownPosting(idlePeople, req.personId, user).personState
    // If the request names no state, the current one stands in for it, so that other fields can be
    // updated alone.
    return done(idlePeople.save({ ...req, personState: nextState(moves, state, req.personState || state) }))
  },

  deleteServicePerson: ({ value }, { user }) =>
    done(idlePeople.delete(ownPosting(idlePeople, value, user).personId), '删除成功'),
})
