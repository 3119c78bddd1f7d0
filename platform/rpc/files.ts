/*
 * Serves the upload, download and captcha calls of the file services on top of the shared file
 * store. Uploads arrive as base64, are stored by `storePicture` and answered with `describe`;
 * downloads look up the file and stream it in chunks.
 */
import { Buffer } from 'node:buffer'
import { createHash } from 'node:crypto'
import { fileBasicDownloadService, fileBasicUploadService, fileBasicVerifyService } from '@proto/rpc/service'
import { newCaptcha } from '../captcha'
import { Failure } from '../failure'
import { extension, files, findFile, inChunks, storePicture } from '../files'
import { serve } from '../serve'

type StoredFile = ReturnType<typeof findFile>

const hash = (kind: string, body: Uint8Array) => createHash(kind).update(body).digest('base64')

function describe({ fileId, fileName, contentType, body }: StoredFile) {
  return {
    fileId: { value: fileId },
    fileSrc: fileId,
    fileName,
    contentType,
    fileExt: extension(fileName),
    fileSize: body.length,
    hashMd5: hash('md5', body),
    hashSha256: hash('sha256', body),
  }
}

serve(fileBasicUploadService, {
  uploadFileWeb({ body, fileName, fileSize }) {
    const content = Buffer.from(body, 'base64')
    // `fileSize` is what the client declares. If it says 5000 bytes and 4096 arrive, this is one
    // part of a larger file, which can't be put together here.
    if (fileSize > content.length)
      throw new Failure(12, '请一次上传整个文件')
    return describe(storePicture(content, fileName))
  },
  uploadBase64File: ({ base64, fileName }) => describe(storePicture(Buffer.from(base64, 'base64'), fileName)),
})

// The app sends no token for streams, so anybody who knows the random id of a file can download it.
serve(fileBasicDownloadService, {
  // The MD5 hash decides if it is given, and SHA-256 is then ignored. Both are compared as base64,
  // not hexadecimal.
  existFile({ hashMd5, hashSha256 }) {
    const file = files.all.find(({ body }) =>
      hashMd5 ? hash('md5', body) === hashMd5 : hash('sha256', body) === hashSha256,
    )
    if (!file)
      throw new Failure(5)
    return describe(file)
  },
  downloadFile: ({ value }) => inChunks(findFile(value)),
  downloadFileBySrc: ({ value }) => inChunks(findFile(value)),
  downloadThumb: ({ fileId }) => inChunks(findFile(fileId?.value ?? '')),
  downloadThumbBySrc: ({ fileSrc }) => inChunks(findFile(fileSrc)),
}, 'anyone')

serve(fileBasicVerifyService, {
  verifyCode() {
    const { id, picture } = newCaptcha()
    // The captcha's id travels as the file name, next to the picture.
    return inChunks({ fileName: id, contentType: 'image/png', body: picture }, 4096)
  },
}, 'anyone')
