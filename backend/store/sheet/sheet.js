// The app that opened this sheet waits until it is closed, and asks the store how it ended.
const [form, done] = [document.querySelector('form'), document.querySelector('section')]
const tell = (what) => parent.postMessage(what, location.origin)
const close = () => tell('store-sheet-closed')

function refuse(text) {
  const alert = document.querySelector('[role=alert]')
  alert.textContent = text
  alert.hidden = false
}

/** The page holds the texts, in the person's language. */
const words = (name) => document.querySelector(`template[data-name=${name}]`).content.textContent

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
    if (!reply.ok) refuse(detail)
    else if (status === 'declined') refuse(words('declined'))
    else {
      done.querySelector('p').textContent = words(status)
      for (const part of document.querySelectorAll('.note, form')) part.hidden = true
      done.hidden = false
      setTimeout(close, status === 'pending' ? 3000 : 900)
    }
  } catch {
    // Trying again pays once, whatever became of the first time.
    refuse(words('offline'))
  }
  for (const button of buttons) button.disabled = false
})

document.querySelector('#cancel').addEventListener('click', close)
document.addEventListener('keydown', ({ key }) => key === 'Escape' && close())
document.addEventListener('click', ({ target }) => target === document.body && close())
tell('store-sheet-open')
