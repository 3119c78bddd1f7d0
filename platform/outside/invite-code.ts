import { readFileSync } from 'node:fs'
import { Content, serveHttp } from '../http'
import { setSettings } from '../settings'

setSettings({ inviteCode: '/outside/invite-code.svg' })

/** The QR code on the invitation page. It contains only the text "Qeltia：柳湾村群组". */
export default serveHttp({
  'GET /outside/invite-code.svg': () => new Content('image/svg+xml', readFileSync(new URL('invite-code.svg', import.meta.url))),
})
