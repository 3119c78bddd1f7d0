import { readFileSync } from 'node:fs'
import { Content, serveHttp } from '../http'
import { setSettings } from '../settings'

setSettings({ inviteCode: '/outside/invite-code.svg' })

/** The QR code on the page "邀请成员". Scanning it only shows "Qeltia：柳湾村群组", and does not add anybody to the group. */
export default serveHttp({
  'GET /outside/invite-code.svg': () =>
    new Content('image/svg+xml', readFileSync(new URL('invite-code.svg', import.meta.url))),
})
