// Fills in the deployment's own details; without them the neutral wording stays.
document.querySelectorAll('[data-setting]').forEach((slot) => {
  const text = window.qeltiaSettings?.[slot.dataset.setting]
  if (!text)
    return
  slot.textContent = text
  // The first number of "0999-1234567 / 13900000000".
  const phone = text.match(/\+?(?:\d{3,6}[ )\uFF09.-]+){0,2}\d{3,}/)?.[0]
  if (phone && slot.matches('a'))
    slot.href = `tel:${phone.replace(/[^\d+]/g, '')}`
})

// Inside the app the back key leaves the document at once, instead of going through the chapters that were tapped.
document.addEventListener('click', (event) => {
  const link = event.target.closest('a[href^="#"]')
  if (!link)
    return
  event.preventDefault()
  document.querySelector(link.hash).scrollIntoView()
})
