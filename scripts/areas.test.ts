// @vitest-environment node
import { readFileSync } from 'node:fs'
import process from 'node:process'
import { runInNewContext } from 'node:vm'
import { settingsFor } from '@platform/settings'
import { expect, it } from 'vitest'
import { findPages } from '../kit/build/page-routes'
import { areaNames, readArea, routesOf } from './areas'
import '@platform/index'

it('assigns every page to exactly one area, so that each page is tested', async () => {
  // A page in two areas appears twice and a page in none is absent; both break the equality, which
  // also needs `findPages` to return sorted routes.
  const owned = (await Promise.all(areaNames.map(readArea))).flatMap(routesOf)
  expect(owned.sort()).toEqual(findPages(process.cwd()).map(([route]) => route))
})

it('lists in docs/settings.js every setting that the development platform sets', () => {
  const window = { qeltiaSettings: {} }
  runInNewContext(readFileSync('docs/settings.js', 'utf8'), { window })
  // Leaves the names that are missing, so a failure shows which settings to add; extra ones in the
  // file pass.
  expect(Object.keys(settingsFor('localhost')).filter(key => !(key in window.qeltiaSettings))).toEqual([])
})
