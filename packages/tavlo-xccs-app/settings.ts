/*
 * Creates the settings that sharing and picture upload read their addresses from.
 */
import { readSettings } from '@packages/tavlo-core-app/settings'

export const settings = readSettings({ apiUrl: '', shareThumbnail: '', mediaUploadUrl: '', marketMapKey: '' })
