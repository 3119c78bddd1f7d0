/*
 * Checks which fields a step's form requires and which facts a stored record shows.
 */
import { XccsProductSourceDto } from '@proto/xccs'
import { expect, it } from 'vitest'
import { codeOf, factsOf, formOf } from './trace-steps'

// Step 08 also asks for `diseaseType`, but as an optional field, so it is missing here.
it.each([
  ['05', ['guideMode', 'ploughDepth', 'ploughMu', 'borderSurface', 'borderSpacing', 'chargePerson']],
  ['08', ['happenTime', 'pestSpecies', 'chargePerson']],
  ['09', []],
  [codeOf('采收'), []],
])('the form of step %s requires %j', (code, names) => {
  expect(formOf(code).filter(field => field.rules.some(rule => rule.required)).map(field => field.name)).toEqual(names)
})

// Each row reads the same record: depth 5 and water 900 appear only under steps that show them.
it.each([
  ['除草', { 耕地深度: '5cm', 负责人: '老张' }],
  ['灌溉', { 用水量: '900L', 负责人: '老张' }],
  ['采收', { 负责人: '老张' }],
])('a record of the step %s shows only the fields of that step, without zeros: %j', (traceType, facts) => {
  expect(factsOf(XccsProductSourceDto.from({ traceType, ploughDepth: 5, waterAmount: 900, chargePerson: '老张' }).toObject())).toEqual(facts)
})
