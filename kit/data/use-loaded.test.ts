/*
 * Checks that loading starts once per instance, that the latest request wins, and that a failed
 * reload leaves the shown data alone.
 */
import { expect, it, vi } from 'vitest'
import { ref } from 'vue'
import { useLoaded } from './use-loaded'

vi.mock('../log')

const settle = () => new Promise(done => setTimeout(done))

it('loads by itself, and only once if the page calls `reload` at the start', async () => {
  const fetch = vi.fn(async () => 'data')
  const alone = useLoaded(fetch)
  const asked = useLoaded(fetch)
  // This call runs before the automatic start, which waits for a microtask and then finds the load
  // requested: one fetch for each instance, two in all.
  asked.reload()
  await settle()
  expect([alone.data, asked.data, fetch.mock.calls.length]).toEqual(['data', 'data', 2])
})

it('shows the data of the year chosen last, whichever reply comes first, and keeps them when a reload fails', async () => {
  const year = ref(2023)
  const replies: Record<number, { arrive: (text: string) => void, fail: (error: unknown) => void }> = {}
  // The handlers are filed under the year at request time, so the replies can be settled in
  // reverse order.
  const loaded = useLoaded(() => new Promise<string>((arrive, fail) => replies[year.value] = { arrive, fail }))
  loaded.reload()
  year.value = 2024
  loaded.reload()
  replies[2024]!.arrive('of 2024')
  await settle()
  replies[2023]!.arrive('of 2023')
  await settle()
  expect(loaded).toMatchObject({ data: 'of 2024', state: 'ready' })

  loaded.reload()
  replies[2024]!.fail(new Error('offline'))
  await settle()
  expect(loaded).toMatchObject({ data: 'of 2024', state: 'failed' })
})
