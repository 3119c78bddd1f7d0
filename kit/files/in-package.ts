// What a browser does with a link to a file, the phone's package does with plugins. The web app never loads this.
import { FileOpener } from '@capacitor-community/file-opener'
import { Media } from '@capacitor-community/media'
import { Directory, Filesystem } from '@capacitor/filesystem'
import { platform } from '../device/platform'

/** Files cross to the phone as text: a whole package at once would not fit a cheap phone's memory. */
const PIECE = 1024 * 1024
const ALBUM = 'Qeltia'

function dataUrlOf(blob: Blob) {
  return new Promise<string>((resolve, reject) => {
    const reader = new FileReader()
    reader.onload = () => resolve(reader.result as string)
    reader.onerror = () => reject(reader.error)
    reader.readAsDataURL(blob)
  })
}

/** Hands a file to the app that opens its kind: a viewer, or the installer. */
export async function openFile(blob: Blob, name: string, contentType: string) {
  const place = { path: name, directory: Directory.Cache }
  const piece = async (start: number) => ({ ...place, data: (await dataUrlOf(blob.slice(start, start + PIECE))).split(',')[1] })
  const { uri } = await Filesystem.writeFile(await piece(0))
  for (let start = PIECE; start < blob.size; start += PIECE)
    await Filesystem.appendFile(await piece(start))
  await FileOpener.open({ filePath: uri, contentType })
}

export async function savePhoto(blob: Blob) {
  await Media.savePhoto({ path: await dataUrlOf(blob), albumIdentifier: platform() === 'android' ? await ownAlbum() : undefined })
}

/** Android lets an app save without asking only into an album of its own. */
async function ownAlbum() {
  const identifier = `${(await Media.getAlbumsPath()).path}/${ALBUM}`
  if (!(await Media.getAlbums()).albums.some(album => album.identifier === identifier))
    await Media.createAlbum({ name: ALBUM })
  return identifier
}
