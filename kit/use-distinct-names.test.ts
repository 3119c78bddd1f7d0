/*
 * Checks that a name gets its detail once two people who differ in it share the name, also in a
 * list that grows.
 */
import { expect, it } from 'vitest'
import { reactive } from 'vue'
import { useDistinctNames } from './use-distinct-names'

it('tells people with the same name apart by their phone numbers or ages, also those listed before', async () => {
  const people = reactive([
    { realName: '张玉勇', mobilePhone: '13800000005', age: 40 },
    { realName: '李秀莲', mobilePhone: '13800000006', age: 50 },
    { realName: '李秀莲', mobilePhone: '13800000006', age: 50 },
  ])
  const nameOf = useDistinctNames(() => people)
  expect(people.map(nameOf)).toEqual(['张玉勇', '李秀莲', '李秀莲'])
  people.push({ realName: '张玉勇', mobilePhone: '', age: 9 })
  // The effect that collects shared names runs in a microtask after `push`: without this wait,
  // both would still be plain "张玉勇".
  await Promise.resolve()
  expect(people.map(nameOf)).toEqual(['张玉勇（尾号0005）', '李秀莲', '李秀莲', '张玉勇（9岁）'])
})
