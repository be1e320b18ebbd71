// The app that opened this sheet waits until it is closed, and asks the store how it ended.
const [form, done] = [document.querySelector('form'), document.querySelector('section')]
const tell = (what) => parent.postMessage(what, location.origin)
const close = () => tell('store-sheet-closed')

function refuse(text) {
  const alert = document.querySelector('[role=alert]')
  alert.textContent = text
  alert.hidden = false
}

const ends = {
  purchased: 'You’re subscribed.',
  pending: 'Your card needs a moment. You can go on: the plan begins as soon as it is paid.',
}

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
    else if (status === 'declined') refuse('This card was declined. Please take another one.')
    else {
      done.querySelector('p').textContent = ends[status]
      for (const part of document.querySelectorAll('.note, form')) part.hidden = true
      done.hidden = false
      setTimeout(close, status === 'pending' ? 3000 : 900)
    }
  } catch {
    // Trying again pays once, whatever became of the first time.
    refuse('There is no connection. Please try again.')
  }
  for (const button of buttons) button.disabled = false
})

document.querySelector('#cancel').addEventListener('click', close)
document.addEventListener('keydown', ({ key }) => key === 'Escape' && close())
document.addEventListener('click', ({ target }) => target === document.body && close())
tell('store-sheet-open')
