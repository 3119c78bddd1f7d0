import { shrink, upload } from '@kit/files'
import { logError } from '@kit/log'
import { confirm, loading, messageOf, toast } from '@kit/messages'
import { config } from '@packages/tavlo-core-app/config'

/** The maximum width and height of a stored picture, in px: sharp on a full screen, but small enough for a slow connection. */
export const maxSide = 2000

/**
 * Uploads pictures in parallel, and calls `keep` with the id of each one as soon as it is stored. The screen is covered until all
 * uploads have ended, so that the user cannot send a form without its pictures. Failed uploads can be retried. If the
 * user presses the back key, `keep` is not called for the pictures that are still being uploaded.
 */
export async function storePictures(pictures: Iterable<File> | AsyncIterable<File>, keep: (id: string) => void, { named = false, store = storePicture } = {}): Promise<void> {
  const uploads: Promise<unknown>[] = []
  const failed: File[] = []
  let reason: unknown
  let isCancelled = false
  for await (const picture of pictures) {
    uploads.push(store(picture, named ? picture.name : '').then(id => isCancelled || keep(id), (error) => {
      logError(error)
      failed.push(picture)
      reason = error
    }))
  }
  if (!uploads.length)
    return

  await new Promise((resolve, reject) => {
    const done = loading('图片上传中', () => {
      isCancelled = true
      toast('已取消上传')
      resolve(isCancelled)
    })
    Promise.all(uploads).finally(done).then(resolve, reject)
  })
  if (!isCancelled && failed.length && await confirm({ title: '图片没有上传成功', message: messageOf(reason), confirmText: '重新上传', cancelText: '放弃' }))
    await storePictures(failed, keep, { named, store })
}

async function storePicture(picture: File, anyfileFileName: string): Promise<string> {
  const { body } = await upload(`${config.fileBaseUrl}/qelt/uploadcloud.jhtml`, picture, { anyfileFileName, fileDir: 'app' }, { part: 'anyfile', timeout: 120_000 })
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

/** Turns the chosen pictures upright and shrinks them for the upload. Shows an error for a file that is not a picture. */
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
      toast(`“${file.name}”不是图片，请重新选择`, { kind: 'error' })
    else
      yield picture
  }
}
