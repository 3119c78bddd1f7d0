import type { Component } from 'vue'
import { Popup } from 'vant/es/popup'
import { createApp, defineComponent, h, ref } from 'vue'
import { stack } from '../pages/pages'

// If a tap on the overlay behind a popup closes it, give the overlay a label for screen readers. Vant gives it none.
Object.assign(Popup.props, {
  overlayProps: {
    type: Object,
    default: (popup: { closeOnClickOverlay?: boolean }) =>
      popup.closeOnClickOverlay === false ? undefined : { 'aria-label': '关闭' },
  },
})

/**
 * Shows a component, such as a dialog, over the page. The back key closes the dialog and not the page. The
 * dialog also closes when the app shows another page. Set `staysOnLeave` to keep it open then, for a message
 * that the user must read.
 *
 * The component gets the prop `show`. It emits `done` with its result, `update:show` if it is closed without one, and
 * `closed` when it has disappeared from the screen.
 * Import the component statically: an import on demand would fail offline, and browsers cache that failure.
 */
export function openOverlay<Result>(component: Component, props: object = {}, { staysOnLeave = false } = {}) {
  return new Promise<Result | undefined>((resolve) => {
    const show = ref(false)
    const container = document.createElement('div')
    // For screen readers: the focus returns to the tapped button, but not to a text field: it would open the keyboard.
    const tapped = document.querySelector<HTMLElement>(':focus:not(input):not(textarea)')
    container.className = 'overlay-home'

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
        container.remove()
        if (document.activeElement === document.body)
          tapped?.focus({ preventScroll: true })
      },
    })))
    ;(document.querySelector('#app') ?? document.body).append(container)
    overlay.mount(container)
    stack.overlays.add(leave)
    // Show it only after it is mounted: otherwise its opening transition would not run.
    show.value = true
  })
}
