import { platform } from './platform'

/** Only an iPhone's package can have been refused: Android and the browsers leave camera and album to the phone's own apps. */
export async function isRefused(kind: 'camera' | 'photos') {
  if (platform() !== 'ios')
    return false
  const { Camera } = await import('@capacitor/camera')
  return (await Camera.checkPermissions())[kind] === 'denied'
}
