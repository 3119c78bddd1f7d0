import type { Page } from '@kit/pages/stack'
import { useQeltSaveStore } from '@app/stores/qelt-save'
import { pageKey } from '@kit/pages/page-hooks'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { createApp, ref } from 'vue'
import { keepPhotos, useVillagePhotos } from './photos'

const find = vi.hoisted(() => vi.fn())
vi.mock('@packages/tavlo-core-app/clients', () => ({ zaraPromiseClient: { findCountryVillageImageList: find } }))

const photo = (imageCategory: string, imgSrc: string) => ({ imageCategory, imgSrc })

/** Opens the profile of a village, whose photos arrive when the test says so. */
function open(area: string) {
  let answer = (_reply: object) => {}
  find.mockReturnValueOnce(new Promise(resolve => answer = resolve))
  const app = createApp({
    setup() {
      useVillagePhotos(area)
      return () => null
    },
  })
  app.provide(pageKey, { shown: ref(true) } as Page).mount(document.createElement('div'))
  return {
    close: () => app.unmount(),
    arrive: async (...resultsList: object[]) => {
      answer({ toObject: () => ({ resultsList }) })
      await new Promise(done => setTimeout(done))
    },
  }
}

beforeEach(() => setActivePinia(createPinia()))

it('sorts the photos by category and leaves out those without a file', async () => {
  await open('village').arrive(photo('1', 'a'), photo('2', 'b'), photo('1', ''), photo('3', 'c'), photo('1', 'd'))
  expect(useQeltSaveStore()).toMatchObject({ rmImages: 'a,d', ryImages: 'b', imagesOf: 'village' })
})

it('does not let a late reply take the place of photos that were saved in the meantime', async () => {
  const village = open('village')
  keepPhotos('village', 'a,new', '')
  await village.arrive(photo('1', 'a'))
  expect(useQeltSaveStore().rmImages).toBe('a,new')
})

it('keeps nothing that comes for a village whose profile has closed', async () => {
  const left = open('left')
  left.close()
  await open('shown').arrive(photo('1', 'a'))
  await left.arrive(photo('1', 'b'))
  expect(useQeltSaveStore()).toMatchObject({ rmImages: 'a', imagesOf: 'shown' })
})
