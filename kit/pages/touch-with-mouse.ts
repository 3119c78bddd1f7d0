/*
 * Lets the mouse do what a finger can. Vant's swipes, pickers and some other controls follow only touch
 * events. So while the mouse button is pressed on such a control, the control also gets the touch events that
 * a finger would cause.
 */

/**
 * The controls that follow only touch events. The contents of tabs are left out: users select text there with the
 * mouse, and change the tab by a click on its title. So are vertical swipes: they are the lines with notices, which
 * only move by themselves.
 */
const controls = '.van-swipe:not(.van-tabs__track) > .van-swipe__track:not(.van-swipe__track--vertical), .van-picker-column, .van-swipe-cell, .van-field__clear'
/** In px: a mouse that has moved less than this has clicked. */
const dragDistance = 10

/** The event that pressed the mouse button on a control. Undefined after the button was released. */
let press: PointerEvent | undefined
let isDrag = false

/** Returns false if the control has prevented what the browser does by default. */
function sendTouch(type: 'touchstart' | 'touchmove' | 'touchend', { clientX, clientY }: PointerEvent) {
  const touches = type === 'touchend' ? [] : [{ clientX, clientY }]
  // Don't use `TouchEvent`: some browsers have it only on devices with a touch screen.
  return press!.target!.dispatchEvent(Object.assign(new Event(type, { bubbles: true, cancelable: true }), { touches }))
}

function start(event: PointerEvent) {
  const isOnControl = event.pointerType === 'mouse' && event.button === 0 && (event.target as Element).closest(controls)
  press = isOnControl ? event : undefined
  isDrag = false
  // The icon that clears a text field prevents the default, so that the field keeps the focus.
  if (press && !sendTouch('touchstart', event))
    event.preventDefault()
}

function follow(event: PointerEvent) {
  if (!press)
    return
  isDrag ||= Math.hypot(event.clientX - press.clientX, event.clientY - press.clientY) >= dragDistance
  // No button is pressed at `pointerup` and `pointercancel`, nor at a `pointermove` after a release that the browser
  // has not reported.
  if (!event.buttons) {
    sendTouch('touchend', event)
    press = undefined
  }
  else if (isDrag) {
    // The browser scrolls a swipe when the Tab key moves the focus to a hidden part. Vant does not notice that.
    (press.target as Element).closest('.van-swipe')?.scrollTo(0, 0)
    sendTouch('touchmove', event)
  }
}

export function touchWithMouse() {
  addEventListener('pointerdown', start, true)
  for (const type of ['pointermove', 'pointerup', 'pointercancel'] as const)
    addEventListener(type, follow, true)
  // Otherwise the browser would drag away a picture or link on the control.
  addEventListener('dragstart', event => press && event.preventDefault(), true)
  // The browser also sends a click after a drag. A click by keyboard (`detail` is 0) has nothing to do with the drag.
  addEventListener('click', (event) => {
    if (!isDrag || !event.detail)
      return
    event.preventDefault()
    event.stopPropagation()
  }, true)
}
