import type { Component } from 'vue'
import { Popup } from 'vant/es/popup'
import { createApp, defineComponent, h, ref } from 'vue'
import { stack } from '../pages/pages'

// The shade of a popup closes it at a tap. Vant gives it no name for those who have the screen read to them.
Object.assign(Popup.props, {
  overlayProps: { type: Object, default: (popup: { closeOnClickOverlay?: boolean }) => popup.closeOnClickOverlay === false ? undefined : { 'aria-label': '关闭' } },
})

/**
 * Shows a component over the page; this is no page change, and the back key only closes it.
 * It goes with its page, unless it `staysOnLeave`: for what must be read.
 * The component gets `show` and emits `done` with its result, `update:show` when it is left without one,
 * and `closed` when it has gone from the screen.
 * Import it with the page, not on demand: without a connection it could not be had, and browsers don't ask for such a file again.
 */
export function openOverlay<Result>(component: Component, props: object = {}, { staysOnLeave = false } = {}) {
  return new Promise<Result | undefined>((resolve) => {
    const show = ref(false)
    const home = document.createElement('div')
    home.className = 'overlay-home'

    function finish(result?: Result) {
      show.value = false
      stack.overlays.delete(leave)
      resolve(result)
    }
    function leave(hasPageGone = false) {
      if (!hasPageGone || !staysOnLeave)
        finish()
      return true
    }
    const overlay = createApp(defineComponent(() => () => h(component, {
      ...props,
      'show': show.value,
      'onDone': finish,
      'onUpdate:show': (value: boolean) => value || finish(),
      'onClosed': () => {
        overlay.unmount()
        home.remove()
      },
    })))
    ;(document.querySelector('#app') ?? document.body).append(home)
    overlay.mount(home)
    stack.overlays.add(leave)
    // Shown only now, so that it comes with its motion.
    show.value = true
  })
}
