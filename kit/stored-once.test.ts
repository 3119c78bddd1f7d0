/*
 * Plays a service whose replies can get lost, and saves five times through one `store`. The final
 * list shows which saves added a record and which changed one.
 */
import { expect, it } from 'vitest'
import { storedOnce } from './stored-once'

interface Person { number: string, name: string }

it('stores a person once although replies are lost, and never over another', async () => {
  const stored: (Person & { id: number, created: number })[] = [{ id: 1, number: '1', name: '甲', created: 0 }]
  let isHeard = true
  const store = storedOnce<Person, number>({
    // The first person was created at 0, long before `since`, so the equal record sent later is
    // not mistaken for it.
    find: async (sent, since) => stored.find(one => one.created >= since && one.number === sent.number && one.name === sent.name)?.id,
    subject: person => person.number,
  })
  const save = (person: Person) => store(person, async (id) => {
    const old = stored.find(one => one.id === id)
    old ? Object.assign(old, person) : stored.push({ ...person, id: stored.length + 1, created: Date.now() })
    // Thrown after storing: the record exists although the caller sees a failure.
    if (!isHeard)
      throw Object.assign(new Error('lost'), { mayHaveArrived: true })
  }).catch(() => {})

  isHeard = false
  await save({ number: '1', name: '甲' })
  // Finds record 2 by the name first sent, then renames it. The next save reuses that id without
  // searching.
  await save({ number: '1', name: '乙' })
  isHeard = true
  await save({ number: '1', name: '丙' })
  isHeard = false
  await save({ number: '2', name: '丁' })
  isHeard = true
  await save({ number: '3', name: '戊' })
  expect(stored.map(({ id, number, name }) => `${id} ${number} ${name}`)).toEqual(['1 1 甲', '2 1 丙', '3 2 丁', '4 3 戊'])
})
