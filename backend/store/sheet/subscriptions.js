// Sends the person and order from the clicked button's data attributes, then reloads to show the
// changed list.
for (const button of document.querySelectorAll('button')) {
  const { person, order } = button.dataset
  button.addEventListener('click', async () => {
    await fetch('/dev/store/subscriptions', {
      method: 'POST',
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify({ person, order_id: order }),
    })
    location.reload()
  })
}
