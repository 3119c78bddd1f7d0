/*
 * Prints the routes that `findPages` returns for the working directory, one per line.
 */
import { findPages } from '../kit/build/page-routes'

console.log(findPages(process.cwd()).map(([route]) => route).join('\n'))
