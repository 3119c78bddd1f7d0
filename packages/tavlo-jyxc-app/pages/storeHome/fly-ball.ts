const size = 15

/** Animates a dot that flies from the tap to the target. Resolves when it has arrived. */
export async function flyBall({ clientX, clientY }: MouseEvent, target: HTMLElement) {
  const { left, top, width, height } = target.getBoundingClientRect()
  const track = document.body.appendChild(document.createElement('div'))
  const ball = track.appendChild(document.createElement('div'))
  track.style.cssText = `position:fixed;z-index:100;left:${clientX - size / 2}px;top:${clientY - size / 2}px;pointer-events:none`
  ball.style.cssText = `width:${size}px;height:${size}px;border-radius:50%;background:${getComputedStyle(target).color}`

  // The dot moves sideways at a constant speed and falls faster and faster, so its path is an arc.
  const timing = { delay: 100, duration: 400 }
  track.animate({ transform: ['none', `translateX(${left + width / 2 - clientX}px)`] }, timing)
  const fall = { transform: ['none', `translateY(${top + height / 2 - clientY}px)`] }
  await ball.animate(fall, { ...timing, easing: 'ease-in' }).finished
  track.remove()
}
