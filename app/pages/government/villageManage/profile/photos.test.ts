import { useQeltSaveStore } from '@app/stores/qelt-save'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { keepPhotos, loadPhotos } from './photos'

const find = vi.hoisted(() => vi.fn())
vi.mock('@packages/tavlo-core-app/clients', () => ({ zaraPromiseClient: { findCountryVillageImageList: find } }))

const photo = (imageCategory: string, imgSrc: string) => ({ imageCategory, imgSrc })
const reply = (...resultsList: object[]) => ({ toObject: () => ({ resultsList }) })

beforeEach(() => setActivePinia(createPinia()))

it('sorts the photos by category and leaves out those without a file', async () => {
  find.mockResolvedValue(reply(photo('1', 'a'), photo('2', 'b'), photo('1', ''), photo('3', 'c'), photo('1', 'd')))
  await loadPhotos('village')
  expect(useQeltSaveStore()).toMatchObject({ rmImages: 'a,d', ryImages: 'b', imagesOf: 'village' })
})

it('does not let a late reply take the place of photos that were saved in the meantime', async () => {
  let answer = (_reply: object) => {}
  find.mockReturnValue(new Promise(resolve => answer = resolve))
  const loading = loadPhotos('village')
  keepPhotos('village', 'a,new', '')
  answer(reply(photo('1', 'a')))
  await loading
  expect(useQeltSaveStore().rmImages).toBe('a,new')
})
