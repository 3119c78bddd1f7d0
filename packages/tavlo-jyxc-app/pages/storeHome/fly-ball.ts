const size = 15

/** Throws a dot in the target's colour from a tap into the target; ends when it has landed. */
export async function flyBall({ clientX, clientY }: MouseEvent, target: HTMLElement) {
  const { left, top, width, height } = target.getBoundingClientRect()
  const track = document.body.appendChild(document.createElement('div'))
  const ball = track.appendChild(document.createElement('div'))
  track.style.cssText = `position:fixed;z-index:100;left:${clientX - size / 2}px;top:${clientY - size / 2}px;pointer-events:none`
  ball.style.cssText = `width:${size}px;height:${size}px;border-radius:50%;background:${getComputedStyle(target).color}`

  // An even pace sideways and a fall downwards make the arc.
  const timing = { delay: 100, duration: 400 }
  track.animate({ transform: ['none', `translateX(${left + width / 2 - clientX}px)`] }, timing)
  await ball.animate({ transform: ['none', `translateY(${top + height / 2 - clientY}px)`] }, { ...timing, easing: 'ease-in' }).finished
  track.remove()
}
