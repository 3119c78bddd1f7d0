import { shrink, upload } from '@kit/files'
import { logError } from '@kit/log'
import { confirm, loading, messageOf, toast } from '@kit/messages'
import { config } from '@packages/tavlo-core-app/config'

/** The maximum width and height of a picture, in px: sharp on a full screen, but small enough for a slow connection. */
export const maxSide = 2000

/**
 * Uploads pictures and returns the ids of those that are stored, in the order of the pictures. Uploads one after the
 * other: in parallel, they would all time out together on a slow connection. The screen is covered until all uploads
 * have ended, so that the user cannot send a form without its pictures. Failed uploads can be retried. If the user
 * presses the back key, returns what has been stored by then.
 */
export async function storePictures(
  pictures: Iterable<File> | AsyncIterable<File>,
  { named = false, store = storePicture } = {},
  /** For a retry: the ids of all chosen pictures. Those of the failed ones are empty. */
  ids = new Map<File, string>(),
): Promise<string[]> {
  let reason: unknown
  let isCancelled = false
  let count = 0
  /** The number of the picture that is being uploaded. */
  let current = 0
  let mask: ReturnType<typeof loading> | undefined
  const progress = () => count > 1 ? `图片上传中 ${current}/${count}` : '图片上传中'

  async function storeNext(picture: File) {
    if (isCancelled)
      return
    current++
    mask?.text(progress())
    // A map keeps the order in which its keys were first set, so a picture stored by a retry returns to its place.
    ids.set(picture, '')
    await store(picture, named ? picture.name : '').then(id => ids.set(picture, id), (error) => {
      logError(error)
      reason = error
    })
  }

  // The uploads begin while the user is still cropping the next picture.
  let uploads = Promise.resolve()
  for await (const picture of pictures) {
    count++
    uploads = uploads.then(() => storeNext(picture))
  }
  if (!count)
    return []

  await new Promise<void>((resolve, reject) => {
    mask = loading(progress(), () => {
      isCancelled = true
      toast('已取消上传')
      resolve()
    })
    uploads.finally(mask).then(resolve, reject)
  })
  const failed = [...ids.keys()].filter(picture => !ids.get(picture))
  const wantsRetry = () =>
    confirm({ title: '图片没有上传成功', message: messageOf(reason), confirmText: '重新上传', cancelText: '放弃' })
  if (!isCancelled && failed.length && await wantsRetry())
    await storePictures(failed, { named, store }, ids)
  return [...ids.values()].filter(Boolean)
}

async function storePicture(picture: File, anyfileFileName: string): Promise<string> {
  const { body } = await upload(
    `${config.fileBaseUrl}/qelt/uploadcloud.jhtml`,
    picture,
    { anyfileFileName, fileDir: 'app' },
    { part: 'anyfile', timeout: 120_000 },
  )
  const id = readId(body)
  if (!id)
    throw new Error('服务暂时不可用，请稍后重试')
  return id
}

function readId(body: string): string | undefined {
  try {
    return JSON.parse(body).anyfileTempPathName
  }
  catch {}
}

/**
 * Tells the user that `shrink` could not read a file: it is not a picture, or has a format such as HEIC, which
 * Android's browser cannot show.
 */
export function sayUnreadable(file: File) {
  toast(`手机打不开“${file.name}”，请重新拍照或选择其他图片`, { kind: 'error' })
}

/** Turns the chosen pictures upright and shrinks them for the upload. Shows an error for a file that cannot be read. */
export async function* readPictures(files: File[]) {
  // Process one picture after the other: a cheap phone has not enough memory for several large ones at once.
  for (const file of files) {
    let isCancelled = false
    const done = loading('图片处理中', () => isCancelled = true)
    const picture = await shrink(file, maxSide)
    done()
    if (isCancelled)
      return
    if (picture === file)
      sayUnreadable(file)
    else
      yield picture
  }
}
