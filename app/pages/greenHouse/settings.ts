import { readSettings } from '@packages/tavlo-core-app/settings'

export const settings = readSettings({
  /** The greenhouse's id on the plain-HTTP back end. */
  greenhouseLayerId: '',
  deviceSocketUrl: '',
  deviceUserId: '',
  devicePassword: '',
  videoHost: '',
  videoAppKey: '',
  videoAppSecret: '',
  /** In the video cloud's numbering 2 is HLS: no browser plays its 3, and few play H.265. */
  videoProtocol: 2,
  videoSupportH265: 0,
  /** The camera of the page "我的设备". */
  myCamera: { deviceSerial: '', channelNo: 1 },
})
