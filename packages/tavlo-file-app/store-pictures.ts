import { shrink, upload } from '@kit/files'
import { logError } from '@kit/log'
import { confirm, loading, messageOf, toast } from '@kit/messages'
import { config } from '@packages/tavlo-core-app/config'

/** Longest side of a stored picture in pixels: sharp on a full screen, and small enough for a weak network. */
export const maxSide = 2000

/**
 * Uploads pictures side by side, each as soon as it is there, and hands over each id as it is answered.
 * The screen is held until all have ended, so that no form goes out without its pictures. What failed can be sent again;
 * the back key gives up what is still on its way.
 */
export async function storePictures(pictures: Iterable<File> | AsyncIterable<File>, keep: (id: string) => void, { named = false, store = storePicture } = {}): Promise<void> {
  const uploads: Promise<unknown>[] = []
  const failed: File[] = []
  let reason: unknown
  let isLeft = false
  for await (const picture of pictures) {
    uploads.push(store(picture, named ? picture.name : '').then(id => isLeft || keep(id), (error) => {
      logError(error)
      failed.push(picture)
      reason = error
    }))
  }
  if (!uploads.length)
    return

  await new Promise((resolve, reject) => {
    const done = loading('图片上传中', () => {
      isLeft = true
      toast('已取消上传')
      resolve(isLeft)
    })
    Promise.all(uploads).finally(done).then(resolve, reject)
  })
  if (!isLeft && failed.length && await confirm({ title: '图片没有上传成功', message: messageOf(reason), confirmText: '重新上传', cancelText: '放弃' }))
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

/** The chosen files upright and small enough to send. The user is told of one that is no picture. */
export async function* readPictures(files: File[]) {
  // One after the other: a cheap phone has no room for several large pictures at once.
  for (const file of files) {
    let isLeft = false
    const done = loading('图片处理中', () => isLeft = true)
    const picture = await shrink(file, maxSide)
    done()
    if (isLeft)
      return
    if (picture === file)
      toast(`“${file.name}”不是图片，请重新选择`, { kind: 'error' })
    else
      yield picture
  }
}
