/*
 * Checks the rewriting of log calls on a sample component, then the resulting log output. The
 * second test calls `log` and `logError` directly, so it passes only if the plugin has transformed
 * this file too.
 */
import { expect, it, vi } from 'vitest'
import { log, logError } from '../log'
import { addSources } from './log-source'

it('adds the source position to calls of log and logError, and changes nothing else', () => {
  const code = `<template>log('x')</template>
<script setup lang="ts">
import { log, logError } from '../log'
// log('村')
const text = '村 log(1)'
log<string>('村', log(
  2,
))
send().catch(logError); user.log(1); log()
</script>
`
  expect(addSources(code, 'app/a.vue')).toBe(`<template>log('x')</template>
<script setup lang="ts">
import { log, logError } from '../log'
// log('村')
const text = '村 log(1)'
log.call<string>('app/a.vue:6', '村', log.call('app/a.vue:6', 
  2,
))
send().catch(logError.bind('app/a.vue:9')); user.log(1); log.call('app/a.vue:9')
</script>
`)
})

it('appends the source position to each line of the log', async () => {
  // The expected positions are those of the two calls below in this very file, so adding or
  // removing lines above them changes the expectation.
  const written = [vi.spyOn(console, 'log'), vi.spyOn(console, 'error')].map(spy => spy.mockReturnValue())
  log('启动', { id: 1 })
  await Promise.reject(new Error('断网')).catch(logError)
  expect(written.map(({ mock }) => mock.calls[0])).toEqual([
    ['启动', { id: 1 }, 'at kit/build/log-source.test.ts:32'],
    [new Error('断网'), 'at kit/build/log-source.test.ts:33'],
  ])
})
