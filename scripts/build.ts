import { build } from 'vite'
import '../proto/compile'

await build()
