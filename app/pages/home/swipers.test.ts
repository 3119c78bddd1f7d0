/*
 * Mounts the banner component with one entry at a time, clicks its picture and checks which page
 * opens.
 */
import { pages } from '@kit/pages'
import { expect, it, vi } from 'vitest'
import { createApp } from 'vue'
import Swipers from './Swipers.vue'

const detail = '/pages/detail/swiperDetail'

// Only a path inside the app opens directly. A web address or an empty one leads to the detail
// page with the entry's id, and a bare picture path has the id ''.
it.each([
  [{ coverImage: 'a.png', chainedAddress: '/pages/user/about', id: 7 }, ['/pages/user/about']],
  [{ coverImage: 'a.png', chainedAddress: 'https://example.org', id: 7 }, [detail, { id: 7 }]],
  [{ coverImage: 'a.png', chainedAddress: '', id: 7 }, [detail, { id: 7 }]],
  ['a.png', [detail, { id: '' }]],
])('shows the banner %o, which opens the page %o', (entry, target) => {
  // Replaces the real navigation. The spy is not reset between the cases, hence the check of the
  // last call only.
  const open = vi.spyOn(pages, 'open').mockResolvedValue(true)
  const home = document.createElement('div')
  createApp(Swipers, { swiperList: [entry] }).mount(home)
  home.querySelector<HTMLElement>('img[src="a.png"]')!.click()
  expect(open).toHaveBeenLastCalledWith(...target)
})
