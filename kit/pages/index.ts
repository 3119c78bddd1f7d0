import type { Plugin } from 'vue'
import type { PagesOptions } from './stack'
import { logError } from '../log'
import { toast } from '../messages/feedback'
import { stack } from './pages'

export type { Query } from './address'
export { notBuilt } from './address'
export { onBackPress, onHide, onPageScroll, onShow, usePage, usePageLayer } from './page-hooks'
export { noteLeaving, pages, scrollPage } from './pages'
export { default as PageStack } from './PageStack.vue'
export { pauseScreen } from './pause-taps'
export type { GuardTarget, PagesOptions } from './stack'

/** The Vue plugin that configures the app's pages. `<PageStack>` then opens the first page. */
export function createPages(options: PagesOptions): Plugin {
  return {
    install(app) {
      stack.configure({ notFound: () => toast('功能开发中'), ...options })
      // Log errors: otherwise Vue's development build would throw them again, which can stop other pages from updating.
      app.config.errorHandler ??= error => logError(error)
    },
  }
}
