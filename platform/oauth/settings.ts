/*
 * Registers what the app needs before it starts: its settings, a script that stands in for the
 * phone's services, and a printed hint on how to sign in as on a phone.
 */
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { cast } from '../cast'
import { options } from '../options'
import { printAtStart, runBeforeApp, setSettings } from '../settings'

setSettings(({ api }) => ({ baseUrl: api, oauthClientId: options.clientId, oauthClientSecret: options.clientSecret }))

runBeforeApp(readFileSync(join(import.meta.dirname, '../outside/phone-services.js'), 'utf8'))

printAtStart(site => `A browser has no SIM card and no WeChat. To sign in as on a phone:
${site}/?sim=${cast[0]!.person.mobilePhone}   with one tap, as the holder of this number
${site}/?wechat=anything   with a WeChat account that is not known yet; wx-bound is one that is`)
