// What Android's package does after the user has taken photos. Other platforms never load this module.
import { Directory, Filesystem } from '@capacitor/filesystem'
import { reopenForm } from '../forms/typed-texts'

/**
 * Called when the home page has opened: Android's package always starts there, also if the phone has ended
 * it during a photo.
 *
 * Deletes the photos that were taken for forms. The web view stores them in this folder and never deletes them. No form
 * is open that still needs one, and the phone does not hand over a photo to an app that has restarted meanwhile.
 */
export async function continueAfterPhoto() {
  // This fails if there are no photos.
  await Filesystem.rmdir({ path: 'Pictures', directory: Directory.External, recursive: true }).catch(() => {})
  await reopenForm()
}
