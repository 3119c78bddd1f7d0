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
  /** The video cloud's code for the protocol of the stream. It has to be 2 (HLS): the app cannot play the others. */
  videoProtocol: 2,
  /** Whether to request the stream in H.265. Keep it 0 (no), because few browsers can play H.265. */
  videoSupportH265: 0,
  /** The camera of the page "我的设备". */
  myCamera: { deviceSerial: '', channelNo: 1 },
})
