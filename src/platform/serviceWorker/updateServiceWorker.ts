/** Downloads the newest version of the app, which the next start uses. Rejects if that fails. */
export async function updateServiceWorker(): Promise<void> {
  const registration = await navigator.serviceWorker?.getRegistration()
  await registration?.update()
  const newWorker = registration?.installing ?? registration?.waiting
  if (newWorker) await waitUntilActivated(newWorker)
}

function waitUntilActivated(worker: ServiceWorker): Promise<void> {
  return new Promise((resolve, reject) => {
    const checkState = () => {
      if (worker.state === 'activated') resolve()
      else if (worker.state === 'redundant')
        reject(new Error('The new version could not be downloaded completely'))
    }
    worker.addEventListener('statechange', checkState)
    checkState()
  })
}
