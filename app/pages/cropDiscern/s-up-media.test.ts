import { confirm, toast } from '@kit/feedback'
import { choosePictures } from '@kit/files'
import { expect, it, vi } from 'vitest'
import { createApp, h, ref } from 'vue'
import SUpMedia from './SUpMedia.vue'

vi.mock('@kit/feedback')
vi.mock('@kit/files')
vi.mock('./upload-media', () => ({ uploadMedia: async (file: File) => `/${file.name}` }))

function show(given: string, props: object) {
  const addresses = ref<string | null>(given)
  const picker = ref<InstanceType<typeof SUpMedia>>()
  const home = document.createElement('div')
  createApp(() => h(SUpMedia, { 'ref': picker, 'type': 'img', 'mediaLists': addresses.value, 'onUpdate:mediaLists': value => addresses.value = value, ...props })).mount(home)
  return { addresses, picker: picker.value!, home }
}

it('adds pictures up to its limit, and hands over null when the last is deleted', async () => {
  const { addresses, picker, home } = show('/a', { imgLength: 2 })
  expect(home.querySelector('button.add')).not.toBeNull()
  await picker.upLoader(new File([], 'b'))
  expect(addresses.value).toBe('/a,/b')
  await vi.waitFor(() => expect(home.querySelector('.add')).toBeNull())

  for (const [isConfirmed, left] of [[false, '/a,/b'], [true, '/b'], [true, null]] as const) {
    vi.mocked(confirm).mockResolvedValue(isConfirmed)
    await picker.DelMedia(0)
    expect(addresses.value).toBe(left)
  }
})

it('opens no picker for a second portrait', async () => {
  await show('/a', { stat: 1 }).picker.chooseImage()
  expect(toast).toHaveBeenCalledWith('只能选择一张头像')
  expect(choosePictures).not.toHaveBeenCalled()
})
