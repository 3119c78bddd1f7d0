import { findPages } from '../kit/build/page-routes'

for (const [route] of findPages(process.cwd()))
  console.log(route)
