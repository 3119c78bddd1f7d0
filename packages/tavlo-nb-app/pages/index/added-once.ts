import { noteTurn, stop, storedOnce } from '@kit/data'

/** In ms: a list that takes longer tells nothing. */
const patience = 3000

/** How many equal ones there were before a form went out: also for who goes back, and comes again. */
const before = new WeakMap<object, number>()

/**
 * `storedOnce` for what nobody can change later, in a list that does not tell the moment at which a row was added: an equal one
 * that was there before the form went out is another. `findEqual` answers all rows that hold what was sent.
 */
export function addedOnce<Form extends object, Reply>(findEqual: (sent: Form) => Promise<unknown[]>, done: () => Reply) {
  const store = storedOnce(async (sent: Form) => {
    const equal = await findEqual(sent)
    return equal.length > (before.get(sent) ?? Infinity) ? equal : []
  }, done, { isFinal: true })

  return (form: Form, write: (form: Form) => Promise<Reply>) => store(form, async (sent) => {
    const isLate = noteTurn()
    const equal = await Promise.race([findEqual(sent).catch(() => undefined), new Promise<undefined>(resolve => setTimeout(resolve, patience))])
    if (equal)
      before.set(sent, equal.length)
    return isLate() ? stop('等待时间过长，操作未提交，请重试') : write(sent)
  })
}
