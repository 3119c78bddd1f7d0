// Opens and saves files in the native app, by Capacitor plugins. The web app uses links and never loads this module.
import { FileOpener } from '@capacitor-community/file-opener'
import { Media } from '@capacitor-community/media'
import { Directory, Filesystem } from '@capacitor/filesystem'
import { platform } from '../device/platform'

/**
 * In bytes. The plugin that writes files gets them as text, in pieces of this size: the text of a whole app package
 * would not fit into the memory of a cheap phone.
 */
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

/** Opens a file with the phone's own program for its type: a PDF viewer, or the installer for an update. */
export async function openFile(blob: Blob, name: string, contentType: string) {
  const place = { path: name, directory: Directory.Cache }
  const piece = async (start: number) => ({
    ...place,
    data: (await dataUrlOf(blob.slice(start, start + PIECE))).split(',')[1]!,
  })
  const { uri } = await Filesystem.writeFile(await piece(0))
  for (let start = PIECE; start < blob.size; start += PIECE)
    await Filesystem.appendFile(await piece(start))
  await FileOpener.open({ filePath: uri, contentType })
}

export async function savePhoto(blob: Blob) {
  const albumIdentifier = platform() === 'android' ? await ownAlbum() : undefined
  await Media.savePhoto({ path: await dataUrlOf(blob), albumIdentifier }).catch((error) => {
    // iPhones ask the user for access only once.
    throw error.code === 'accessDenied' ? new Error('没有照片权限，请在系统设置中允许添加照片') : error
  })
}

/** Returns the app's own album, and creates it if it is missing. Android needs no permission to save pictures there. */
async function ownAlbum() {
  const identifier = `${(await Media.getAlbumsPath()).path}/${ALBUM}`
  if (!(await Media.getAlbums()).albums.some(album => album.identifier === identifier))
    await Media.createAlbum({ name: ALBUM })
  return identifier
}
