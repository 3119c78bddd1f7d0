import type { Plugin } from 'vue'
import type { PagesOptions } from './stack'
import { logError } from '../log'
import { toast } from '../messages/feedback'
import { stack } from './pages'

export type { Query } from './address'
export { notBuilt } from './address'
export { onBackPress, onHide, onPageScroll, onReachBottom, onShow, usePage, usePageLayer } from './page-hooks'
export { noteLeaving, pages, scrollPage } from './pages'
export { default as PageStack } from './PageStack.vue'
export type { GuardTarget, PagesOptions } from './stack'

/** The plugin for the app's pages. `<PageStack>` opens the first one, if the guard allows it. */
export function createPages(options: PagesOptions): Plugin {
  return {
    install(app) {
      stack.configure({ notFound: () => toast('功能开发中'), ...options })
      // Without a handler, an error in one page could stop the others from updating.
      app.config.errorHandler ??= error => logError(error)
    },
  }
}
