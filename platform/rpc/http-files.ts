import { Buffer } from 'node:buffer'
import { findFile, storePicture } from '../files'
import { Content, serveHttp } from '../http'
import { options } from '../options'

function send(path: string) {
  const { contentType, body } = findFile(path)
  return new Content(contentType, body)
}

const PACKAGE = 'qeltia.apk'

export default serveHttp({
  'POST /qelt/uploadcloud.jhtml': async ({ headers, body }) => {
    const form = await new Response(new Uint8Array(await body()), {
      headers: { 'content-type': headers['content-type'] ?? '' },
    }).formData()
    const file = form.get('anyfile') as File
    const name = form.get('anyfileFileName')
    const stored = storePicture(new Uint8Array(await file.arrayBuffer()), String(name || file.name))
    return { anyfileTempPathName: stored.fileId }
  },
  // The requested width is ignored: pictures are sent in full size, and the app scales them.
  'GET /download/*': ({ rest }) =>
    rest === PACKAGE ? new Content('application/vnd.android.package-archive', Buffer.alloc(256 * 1024)) : send(rest),
  'GET /private/preview/*': ({ rest }) => send(rest),
  // The simulated pest recognition has its pictures at this address.
  'GET /outside/pictures/*': ({ rest }) => send(rest),
  'GET /m/app/download.jhtml': () => ({
    version: options.appVersion.replaceAll('.', ''),
    filePath: PACKAGE,
    appText: '修复已知问题，提升使用体验',
  }),
})
