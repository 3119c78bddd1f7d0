/*
 * Mounts the upload control under a small parent and checks how its list of addresses changes,
 * when it refuses another picture, and when it leads to the phone's settings. Camera access,
 * uploads, dialogs and the picker are mocked, and the tests call the component's methods directly.
 */
import { AppLauncher } from '@capacitor/app-launcher'
import { choosePictures } from '@kit/files'
import { confirm, toast } from '@kit/messages'
import { expect, it, vi } from 'vitest'
import { createApp, h, ref } from 'vue'
import SUpMedia from './SUpMedia.vue'

/**
 * The mocked `checkPermissions` returns this object when called, so a case can change the access
 * without a new mock.
 */
const access = { camera: 'granted', photos: 'denied' }

vi.mock('@capacitor/app-launcher', () => ({ AppLauncher: { openUrl: vi.fn() } }))
vi.mock('@capacitor/camera', () => ({ Camera: { checkPermissions: async () => access } }))
vi.mock('@kit/messages/feedback')
vi.mock('@kit/files')
vi.mock('./upload-media', () => ({ uploadMedia: async (file: File) => `/${file.name}` }))

function show(given: string, props: object) {
  // Plays the parent's part: updates are written back here, so the control renders from its own
  // new list.
  const addresses = ref<string | null>(given)
  const picker = ref<InstanceType<typeof SUpMedia>>()
  const home = document.createElement('div')
  createApp(() => h(SUpMedia, { 'ref': picker, 'type': 'img', 'mediaLists': addresses.value, 'onUpdate:mediaLists': value => addresses.value = value, ...props })).mount(home)
  return { addresses, picker: picker.value!, home }
}

it('lets the user add up to `imgLength` pictures and delete them again', async () => {
  const { addresses, picker, home } = show('/a', { imgLength: 2 })
  expect(home.querySelector('button.add')).not.toBeNull()
  await picker.upLoader(new File([], 'b'))
  expect(addresses.value).toBe('/a,/b')
  // Vue updates the page asynchronously, so the button disappears only some time after the
  // addresses have changed.
  await vi.waitFor(() => expect(home.querySelector('.add')).toBeNull())

  // Refusing keeps both pictures. Confirming removes the first, then the last one, which leaves
  // null and not an empty string.
  for (const [isConfirmed, left] of [[false, '/a,/b'], [true, '/b'], [true, null]] as const) {
    vi.mocked(confirm).mockResolvedValue(isConfirmed)
    await picker.DelMedia(0)
    expect(addresses.value).toBe(left)
  }
})

it('does not open the picker when there is already a portrait', async () => {
  await show('/a', { stat: 1 }).picker.chooseImage()
  expect(toast).toHaveBeenCalledWith('只能选择一张头像')
  expect(choosePictures).not.toHaveBeenCalled()
})

it.each([
  ['ios', 'denied', [[{ url: 'app-settings:' }]]],
  ['ios', 'prompt', []],
  ['android', 'denied', []],
])('opens the phone\'s settings if iOS denies access to the camera, but not in other cases: %s, %s', async (system, camera, opened) => {
  // The cases share the mocks, so calls from an earlier case would otherwise count here.
  vi.clearAllMocks()
  vi.stubGlobal('Capacitor', { getPlatform: () => system })
  access.camera = camera
  vi.mocked(choosePictures).mockResolvedValue([])
  vi.mocked(confirm).mockResolvedValue(true)
  await show('', { type: 'cropImg' }).picker.chooseImage()
  expect(vi.mocked(AppLauncher.openUrl).mock.calls).toEqual(opened)
})
