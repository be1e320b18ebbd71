// The app waits for the message that this sheet was closed, then asks the store for the result.
const [form, confirmation] = [document.querySelector('form'), document.querySelector('section')]
const postToApp = (message) => parent.postMessage(message, location.origin)
const close = () => postToApp('store-sheet-closed')

function showError(message) {
  const alert = document.querySelector('[role=alert]')
  alert.textContent = message
  alert.hidden = false
}

/** Reads a text from the page, which the back end has translated. */
const templateText = (name) => document.querySelector(`template[data-name=${name}]`).content.textContent

form.addEventListener('submit', async (event) => {
  event.preventDefault()
  const buttons = form.querySelectorAll('button')
  for (const button of buttons) button.disabled = true
  try {
    const reply = await fetch(`${location.pathname}/pay`, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify({ card: new FormData(form).get('card') }),
    })
    const { status, detail } = await reply.json()
    if (!reply.ok) showError(detail)
    else if (status === 'declined') showError(templateText('declined'))
    else {
      confirmation.querySelector('p').textContent = templateText(status)
      for (const part of document.querySelectorAll('.note, form')) part.hidden = true
      confirmation.hidden = false
      setTimeout(close, status === 'pending' ? 3000 : 900)
    }
  } catch {
    // Retrying is safe, because a sheet can only be paid once.
    showError(templateText('offline'))
  }
  for (const button of buttons) button.disabled = false
})

document.querySelector('#cancel').addEventListener('click', close)
document.addEventListener('keydown', ({ key }) => key === 'Escape' && close())
document.addEventListener('click', ({ target }) => target === document.body && close())
postToApp('store-sheet-open')
