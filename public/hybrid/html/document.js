// Fills in the deployment's own details; without them the neutral wording stays.
document.querySelectorAll('[data-setting]').forEach((slot) => {
  const text = window.qeltiaSettings?.[slot.dataset.setting]
  if (!text)
    return
  slot.textContent = text
  if (slot.matches('a'))
    slot.href = `tel:${text.replace(/[^\d+]/g, '')}`
})

// Inside the app the back key leaves the document at once, instead of going through the chapters that were tapped.
document.addEventListener('click', (event) => {
  const link = event.target.closest('a[href^="#"]')
  if (!link)
    return
  event.preventDefault()
  document.querySelector(link.hash).scrollIntoView()
})
