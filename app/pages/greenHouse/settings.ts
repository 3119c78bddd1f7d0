import { readSettings } from '@packages/tavlo-core-app/settings'

export const settings = readSettings({
  /** The greenhouse's id in its back end (api.ts). */
  greenhouseLayerId: '',
  deviceSocketUrl: '',
  deviceUserId: '',
  devicePassword: '',
  videoHost: '',
  videoAppKey: '',
  videoAppSecret: '',
  /** The video cloud's code for the protocol. 2 is HLS. Browsers cannot play 3. */
  videoProtocol: 2,
  /** Whether to request the stream in H.265. 0 means no, as few browsers can play it. */
  videoSupportH265: 0,
  /** The camera of the page "我的设备". */
  myCamera: { deviceSerial: '', channelNo: 1 },
})
