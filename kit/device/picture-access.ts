import { platform } from './platform'

/**
 * Whether the user has denied access to the camera or the photos. This can only happen in the iPhone app: on Android
 * and in browsers, the phone's own apps take and select the pictures.
 */
export async function isRefused(kind: 'camera' | 'photos') {
  if (platform() !== 'ios')
    return false
  const { Camera } = await import('@capacitor/camera')
  return (await Camera.checkPermissions())[kind] === 'denied'
}
