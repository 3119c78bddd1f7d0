/*
 * Serves the job board and the record of who contacted which job. The two tables depend on each
 * other: a contact can be added only while its job is open, and afterwards it lets that user see
 * the job's phone and address even when the job has ended. `findJobs` chooses the rows for both
 * the page and the list, and `shownTo` then decides for each row what the user sees.
 */
import type { ServiceOperation, ServiceWorkReq } from '@proto/bmfw'
import type { User } from '../users'
import { jobState, payTypes, whoseJobs, writeCode } from '@codes/bmfw'
import { ServiceOperationDto, ServiceWorkDto } from '@proto/bmfw'
import { bmfwService } from '@proto/bmfw/service'
import { Failure } from '../failure'
import { complete, nextState, ownPosting, postedBy, seedPostings, shownPosting } from '../postings'
import { done, serve } from '../serve'
import { pageOf, table } from '../table'

const kinds: [title: string, pay: number, requirement: string][] = [
  ['苹果套袋', 150, '手脚麻利，能上梯子，管一顿午饭。'],
  ['玉米收割装车', 200, '身体好，能搬五十斤，自带手套。'],
  ['大棚摘西红柿', 120, '男女不限，六十岁以下，早上能早到。'],
  ['盖房小工', 220, '和灰、搬砖，干过的优先，当天有车接送。'],
  ['果树修剪', 260, '会剪苹果树，三年以上经验，自带工具。'],
  ['喜宴帮厨', 160, '洗菜、端盘、收拾碗筷，有健康证。'],
  ['挖红薯', 130, '按天算，地在村东头，不怕晒就行。'],
  ['羊场看护', 110, '喂料、打扫圈舍，夜里能住在场里。'],
]

export const jobs = table('jobs', ServiceWorkDto, () =>
  seedPostings(Object.values(jobState), ({ common, state, address }, index) => {
    // The remainders vary the samples. Index 4 is 果树修剪 with pay 260 + 10 = 270, 2 + 20 % 19 = 3
    // days and 1 + 12 % 7 = 6 workers.
    const [workTitle, pay, workRequire] = kinds[index % kinds.length]!
    return {
      ...common,
      workTitle,
      workRequire,
      workState: state,
      workAddress: address,
      workPay: `${pay + index % 3 * 10}`,
      workDays: `${2 + index * 5 % 19}`,
      workerNum: `${1 + index * 3 % 7}`,
      payType: payTypes[index % 3],
      workTime: '7:00-11:30，14:00-18:00',
    }
  }))

/** One record for each user and each job whose author they have contacted. */
export const contacts = table('jobContacts', ServiceOperationDto)

/**
 * Filled and withdrawn jobs have no entry, so an ended job can't be opened again.
 */
const moves = { [jobState.open]: [jobState.filled, jobState.withdrawn] }

const contactsOf = (user: User) => contacts.where({ createUserId: user.userId })

/** Users who contacted the author while the job was open still see phone and address: they may have been hired. */
function shownTo(user: User, job: ServiceWorkDto.AsObject) {
  // The contact is checked first, because `shownPosting` knows only the job's state and the user.
  return contactsOf(user).where({ relationId: job.workId }).all.length ? job : shownPosting(job, job.workState, user)
}

function findJobs(req: ServiceWorkReq.AsObject, user: User) {
  if (req.type !== whoseJobs.contacted) {
    // Any type other than `all` and `contacted` gives the user's own jobs.
    const rows = req.type === whoseJobs.all ? jobs : jobs.where({ createUserId: user.userId })
    return rows.find(req, { workState: 'equal' }, '-createDate')
  }
  // Starts from the contacts, so each job carries the `operationId` of the user's contact. The
  // state belongs to the job, not the contact, so it is filtered after the join. An empty state
  // keeps all jobs.
  return contactsOf(user)
    .find({}, {}, '-')
    .map(({ relationId, operationId }) => ({ ...jobs.get(relationId), operationId }))
    .filter(job => !req.workState || job.workState === req.workState)
}

function addContact({ relationId, actionType }: ServiceOperation.AsObject, { user }: { user: User }) {
  const { createUserId, workState } = jobs.get(relationId)
  // This is an ordinary reply with its own code, not a failure, and no contact is stored.
  if (createUserId === user.userId)
    return { code: `${writeCode.ownJob}`, message: '不能联系自己发布的招聘' }
  const earlier = contactsOf(user).where({ relationId }).all[0]
  // Only a first contact needs an open job. Somebody who has contacted the author before may do so
  // again.
  if (!earlier && workState !== jobState.open)
    throw new Failure(9, '招聘已结束')
  // A repeated contact returns the earlier record unchanged, even if `actionType` differs. This
  // keeps one record for each user and job.
  return done(earlier ?? contacts.add({ relationId, actionType, ...postedBy(user) }))
}

export default serve(bmfwService, {
  findServiceWorkPage: (req, { user }) => pageOf(findJobs(req, user).map(job => shownTo(user, job)), req),
  findServiceWorkList: (req, { user }) => ({ resultsList: findJobs(req, user).map(job => shownTo(user, job)) }),
  findServiceWorkById: ({ value }, { user }) => shownTo(user, jobs.get(value)),

  saveServiceWork(req, { user }) {
    // A new job has no id yet, so only an edit has an owner to check.
    if (req.workId)
      ownPosting(jobs, req.workId, user)
    return done(jobs.save({ ...complete(req, 'workTitle', 'issuePhone'), ...postedBy(user) }))
  },

  updateServiceWork(req, { user }) {
    const { workState } = ownPosting(jobs, req.workId, user)
    return done(jobs.save({ ...req, workState: nextState(moves, workState, req.workState || workState) }))
  },

  addServiceOperation: addContact,
  saveServiceOperation: addContact,
  // Starts from the stored contact and replaces only `actionType`, so a request can't move the
  // contact to another job.
  updateServiceOperation: ({ operationId, actionType }, { user }) =>
    done(contacts.save({ ...ownPosting(contacts, operationId, user), actionType })),
  deleteServiceOperation: ({ value }, { user }) => done(contacts.delete(ownPosting(contacts, value, user).operationId)),
  findServiceOperationById: ({ value }, { user }) => ownPosting(contacts, value, user),
  findServiceOperationPage: (req, { user }) => contactsOf(user).page(req, {}, '-'),
  findServiceOperationList: (req, { user }) => contactsOf(user).list(req, {}, '-'),
})
