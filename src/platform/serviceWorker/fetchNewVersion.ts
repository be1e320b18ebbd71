/** Fetches the newest version of the app, which the next start shows. Rejects when it can't be fetched. */
export async function fetchNewVersion(): Promise<void> {
  const registration = await navigator.serviceWorker?.getRegistration()
  await registration?.update()
  const coming = registration?.installing ?? registration?.waiting
  if (coming) await waitUntilActivated(coming)
}

function waitUntilActivated(worker: ServiceWorker): Promise<void> {
  return new Promise((resolve, reject) => {
    const look = () => {
      if (worker.state === 'activated') resolve()
      else if (worker.state === 'redundant') reject(new Error('The new version has not come whole'))
    }
    worker.addEventListener('statechange', look)
    look()
  })
}
