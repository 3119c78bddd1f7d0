/*
 * Serves the app, reloading it when sources change, and prints its address and the accounts for
 * signing in.
 */
import process from 'node:process'
import '../proto/compile'

const { serve } = await import('./server')
const { startLines } = await import('@platform/settings')
const port = Number(process.env.PORT) || 5173
/**
 * If the chosen port is taken, the second call uses any free one.
 */
const { url, platform } = await serve({ port, watch: true }).catch(() => serve({ watch: true }))

console.log(
  `\nQeltia: ${url}\n\nSign in with one of these numbers. The SMS code is printed here, or use the password.\n`,
)
console.table(platform.accounts)
for (const lines of startLines(new URL(url).origin))
  console.log(`\n${lines}`)
