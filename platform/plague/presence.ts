/*
 * Works out who is in which village, and serves the lists of people present, arrived, departed and
 * visiting. `moves` is a log to which `recordMove` appends, and `presentIn` combines the last move
 * of each person with the register of villagers. Presence is thus not stored anywhere, and a new
 * move changes it at once. The register's `liveType` is a separate matter: it says who lives in a
 * village permanently, and decides about presence only for villagers without a move. The last two
 * handlers change it.
 */
import type { PersonInVillageReq } from '@proto/plague'
import type { Call } from '../serve'
import { registeredVisitor } from '@codes/plague'
import { residence, resident } from '@codes/zara'
import { plagueService } from '@proto/plague/service'
import { cast } from '../cast'
import { at, DAY, daysAgo, now } from '../clock'
import { pilotVillages, villageId } from '../county'
import { validIf } from '../failure'
import { holderOf } from '../identity-number'
import { freshId, stableId } from '../ids'
import { isSameNumber } from '../same-person'
import { done, serve } from '../serve'
import { pageOf, table } from '../table'
import { villagers } from '../zara/villagers'
import { registerTypeNames } from './options'
import { cadreArea, earlierToday, fitting, identityIn, inBatch, isOnDay, needCadreOf, refused } from './rules'
import { absentMember, contactOf, extras, householdOf, stranger, villager } from './seed-people'

export interface Contact { realName: string, idCard: string, mobilePhone: string }
export type MoveKind = 'back' | 'leave' | 'visit'
interface Move extends Contact { moveId: string, kind: MoveKind, areaCode: string, date: { seconds: number } }

/**
 * These numbers are keys of `registerTypeNames`, from which `listed` takes the label.
 */
const registerType = { resident: 1, guest: 2, returned: 3 }

function move(kind: MoveKind, { realName, idCard, mobilePhone }: Contact, areaCode: string, date = at()): Move {
  return { moveId: freshId(), kind, realName, idCard, mobilePhone, areaCode, date }
}

/**
 * All arrivals and departures. The moves of each person are in chronological order: the last one tells where they are.
 * Residents without a move are in their own village.
 */
const moves = table<Move>('moves', () => [
  ...[...cast.map(part => part.person), ...householdOf(villager)]
    .map(person => move('back', contactOf(person), person.area, daysAgo(60))),
  move('leave', contactOf(absentMember), absentMember.area, daysAgo(40)),
  ...pilotVillages.flatMap(({ code }, index) => {
    // Villagers who are not residents count as present only after a move, which the 'back' entries
    // below provide. Each pilot village needs at least three of them, and one resident who leaves.
    const [first, second, third] = extras(code, resident.no).map(contactOf)
    return [
      move('back', first!, code, daysAgo(3)),
      move('back', second!, code, daysAgo(1)),
      move('visit', stranger(index * 2), code, daysAgo(1 + index % 2)),
      move('back', third!, code, earlierToday(0.6)),
      move('leave', contactOf(extras(code, resident.yes)[0]!), code, earlierToday(0.7)),
      ...index % 2 ? [] : [move('visit', stranger(index * 2 + 1), code, earlierToday(0.8))],
    ]
  }),
])

/**
 * The new move goes to the end of the log and so decides where the person is. Recording an older
 * move later would give a wrong place.
 */
export const recordMove = (kind: MoveKind, person: Contact, areaCode: string) => moves.add(move(kind, person, areaCode))

/**
 * Uses `isSameNumber` instead of comparing the strings, because `people.ts` also creates records
 * with a short number or a lower-case letter.
 */
export function villagerWith(idCard: string) {
  return villagers.all.find(({ paperNumber }) => isSameNumber(paperNumber, idCard))
}

/** Converts a person to a row of the app's lists. */
function listed({ realName, idCard, mobilePhone }: Contact, village: string, type: number) {
  // Takes gender and age from the number, so that villagers and guests, whose moves store neither,
  // get the same kind of row.
  const { gender, age } = holderOf(idCard)
  return {
    realName,
    idCard,
    phoneNo: mobilePhone,
    gender,
    age,
    village,
    registerType: type,
    registertypeName: registerTypeNames[type],
  }
}

/** Returns everybody who is in an area now. The `id` of a villager is their `farmerId`. */
export function presentIn(area: string) {
  // A later move replaces an earlier one with the same key. After 'back' 60 days ago and 'leave'
  // 40 days ago, 'leave' remains and the person is absent.
  const lastMoves = new Map(moves.all.map(move => [move.idCard, move]))
  const locals = villagers.all.flatMap((person) => {
    const last = lastMoves.get(person.paperNumber)
    // Takes villagers out of the map even if they are skipped below, so that only people outside
    // the register remain for `guests`. Otherwise a cancelled villager whose last move is 'back'
    // would appear there.
    lastMoves.delete(person.paperNumber)
    const village = last?.areaCode ?? person.area
    // Once there is a move, `liveType` no longer matters: a resident who left is absent, and a
    // non-resident who came back is present.
    const isHere = last ? last.kind !== 'leave' : person.liveType === resident.yes
    if (!isHere || !village.startsWith(area) || person.isCancellation === residence.cancelled)
      return []
    const isJustBack = last && last.date.seconds > now() - 14 * DAY
    return {
      id: person.farmerId!.value,
      ...listed(contactOf(person), village, isJustBack ? registerType.returned : registerType.resident),
    }
  })
  // What remains are people without a record in the register. Their id is derived from the
  // identity number, so it is the same in every call, which `addYqClock` and the reminders need.
  const guests = [...lastMoves.values()]
    .filter(({ kind, areaCode }) => kind !== 'leave' && areaCode.startsWith(area))
    .map(last => ({
      id: stableId('guest', last.idCard),
      ...listed(last, last.areaCode, last.kind === 'visit' ? registeredVisitor : registerType.guest),
    }))
  return [...locals, ...guests]
}

export type Present = ReturnType<typeof presentIn>[number]

/**
 * `village` is matched as a prefix by `presentIn`, while the number has to be exactly the same.
 */
export function isPresent(idCard: string, village: string) {
  return presentIn(village).some(person => person.idCard === idCard)
}

/** Returns the people who arrived in an area, left it or visited it (depending on `kind`) on one day, each once. */
export function movedIn(area: string, kind: MoveKind, daysAgo = 0) {
  // Looks at the moves of the day, not at the present state: somebody who came back and left on
  // the same day is found for both kinds.
  const found = moves.all.filter(move =>
    move.kind === kind && move.areaCode.startsWith(area) && isOnDay(move.date, daysAgo),
  )
  const type = { back: registerType.returned, leave: registerType.resident, visit: registeredVisitor }[kind]
  // The map keeps a person's first position but their last move. With moves of A, B and A again,
  // the reversed list shows B, then A with the later data.
  const lastMoves = new Map(found.map(move => [move.idCard, move]))
  return Array.from(lastMoves.values(), move => listed(move, move.areaCode, type)).reverse()
}

/**
 * Goes by the village of registration and ignores moves, so residents who are away are included.
 */
export function residentsOf(area: string) {
  return villagers.all.filter(person => person.area.startsWith(area) && person.liveType === resident.yes)
}

/**
 * Excludes cancelled records and outsiders, who are in the same table with other values of
 * `isCancellation`.
 */
export function registeredIn(area: string) {
  return villagers.all.filter(person => person.area.startsWith(area) && person.isCancellation === residence.registered)
}

/**
 * Returns a handler for one kind of move, with `daysAgo` left at 0 for today.
 */
function movedToday(kind: MoveKind) {
  return (req: PersonInVillageReq.AsObject, { user }: Call) =>
    pageOf(movedIn(cadreArea(user, req.areaCode), kind).filter(fitting(req)), req)
}

function addOutsider(person: Contact & { liveType: number }, area: string) {
  const { realName, idCard } = identityIn(person)
  const known = villagerWith(idCard)
  // A known person may pass only as an outsider of this same village. This keeps the `save` below
  // from turning a registered villager into an outsider or moving a record to another village.
  if (known && (known.area !== area || known.isCancellation !== residence.outsider))
    return refused('该人员已有户籍档案，不能添加为外来常住人员')
  if (known?.liveType === resident.yes)
    return refused('该人员已是常住人员')
  // The known `farmerId` makes an outsider who was removed from the residents earlier keep their
  // record instead of getting a second one.
  return done(villagers.save({
    farmerId: known?.farmerId,
    realName,
    paperNumber: idCard,
    mobilePhone: person.mobilePhone,
    ...holderOf(idCard),
    area,
    villageId: villageId(area),
    isCancellation: residence.outsider,
    liveType: String(person.liveType),
  }))
}

export default serve(plagueService, {
  findPersonInVillagePage: (req, { user }) =>
    pageOf(presentIn(cadreArea(user, req.areaCode)).filter(fitting(req)), req),
  findPersonBackPage: movedToday('back'),
  findPersonLeavePage: movedToday('leave'),
  findPersonVisitPage: movedToday('visit'),

  findYqInVillageFarmerPage(req, { user }) {
    // An empty `isCancellation` in the request shows registered people and outsiders together.
    const rows = residentsOf(cadreArea(user, req.areaCode))
      .filter(person => !req.isCancellation || person.isCancellation === req.isCancellation)
      .filter(({ gender, age }) => fitting({ gender: req.gender, age: req.age })({ gender, age }))
      .map(person => ({
        ...person,
        farmerId: person.farmerId!.value,
        areaCode: person.area,
        idCard: person.paperNumber,
      }))
    // Show the latest entries of the register first, so that the user sees a person whom they have just added to it.
    return pageOf(rows.reverse(), req)
  },

  addCountryFarmerLive(req, { user }) {
    validIf(req.areaCode)
    const area = cadreArea(user, req.areaCode)
    // A name or number means that the cadre typed in a new person. Without them, the request
    // selects people who are already in the register.
    if (req.realName || req.idCard)
      return addOutsider(req, area)
    const isChosen = inBatch(req.flag, req.farmerIdList.map(id => id.value))
    // People who are residents already are passed over without an error. The request is refused
    // only if nobody remains.
    const chosen = registeredIn(area).filter(person =>
      person.liveType === resident.no && isChosen(person.farmerId!.value),
    )
    chosen.forEach(person => person.liveType = String(req.liveType))
    return chosen.length ? done() : refused('没有可添加的人员')
  },

  deleteCountryFarmerLive({ farmerIdList, liveType }, { user }) {
    const leaving = farmerIdList.map(id => villagers.get(id))
    // Checks every village before the first change, so a failed check leaves the whole selection
    // as it was.
    leaving.forEach(person => needCadreOf(user, person.area))
    leaving.forEach(person => person.liveType = String(liveType))
    return done()
  },
})
