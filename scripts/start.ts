import process from 'node:process'
import '../proto/compile'

const { serve } = await import('./server')
const port = Number(process.env.PORT) || 5173
const { url, platform } = await serve({ port, watch: true }).catch(() => serve({ watch: true }))

console.log(`\nQeltia: ${url}\n\nSign in with one of these numbers. The SMS code is printed here, or use the password.\n`)
console.table(platform.accounts)
console.log(`
A browser has no SIM card and no WeChat. To sign in as on a phone:
${url}?sim=${platform.accounts[0].phone}   with one tap, as the holder of this number
${url}?wechat=anything      with a WeChat account that is not known yet; wx-bound is one that is
`)
