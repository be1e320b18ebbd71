// Sends the access token of the chosen account to the app, which has opened this page.
async function choose(email) {
  const reply = await fetch('/dev/google/token', {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify({ email }),
  })
  if (!reply.ok) return alert((await reply.json()).detail)
  const { access_token } = await reply.json()
  window.opener?.postMessage({ googleAccessToken: access_token }, location.origin)
  window.close()
}

for (const button of document.querySelectorAll('[data-email]')) {
  button.addEventListener('click', () => choose(button.dataset.email))
}
document.querySelector('form').addEventListener('submit', (event) => {
  event.preventDefault()
  choose(document.querySelector('#email').value)
})
document.querySelector('#cancel').addEventListener('click', () => window.close())
