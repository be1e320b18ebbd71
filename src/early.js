// Loads the home page's code in parallel with the startup code, not after it.
try {
  const wasSignedIn = /\bid\b/.test(localStorage.getItem('zorvi.userInfoData'))
  if (wasSignedIn) {
    for (const link of document.querySelectorAll('link[data-home]')) link.rel = link.dataset.home
  }
} catch {
  // The browser blocks storage, so nobody was signed in.
}

// Recovers from files that failed to load on a first visit. A bad connection can lose them, and during a deployment,
// the server may respond with the app's HTML or an error, which the browser would then keep in its cache. There is no
// service worker yet that could fix this.
addEventListener('load', () => {
  import(document.querySelector('script[type=module][src]').src).then(
    retryStylesheet,
    reloadAfterFailedImport,
  )
})

async function retryStylesheet() {
  // Any custom property from the app's styles will do.
  const hasStyles = getComputedStyle(document.documentElement).getPropertyValue('--sans') !== ''
  if (hasStyles) return
  await refetchMissingFiles().catch(() => {})
  const style = document.querySelector('link[rel=stylesheet]')
  style.replaceWith(style.cloneNode())
  // The connection may have failed again.
  setTimeout(retryStylesheet, 3000)
}

async function reloadAfterFailedImport({ message }) {
  // Any other error comes from the app itself and would happen again.
  if (!/dynamically imported module|module script/.test(message)) return
  // Offline, the reload shows the browser's error page, which opens the app as soon as there is a connection.
  await refetchMissingFiles().catch(() => {})
  setTimeout(() => location.reload(), 3000)
}

/** Replaces wrong responses in the browser's cache. */
async function refetchMissingFiles() {
  /** Returns false for an error page or the app's HTML. */
  const fetchAndValidate = async ({ src, href }, cache) => {
    const response = await fetch(src || href, { cache })
    await response.blob()
    return response.ok && !response.headers.get('Content-Type')?.startsWith('text/html')
  }
  for (const element of document.querySelectorAll('[crossorigin]')) {
    const isValid = await fetchAndValidate(element, 'default')
    if (!isValid) await fetchAndValidate(element, 'reload')
  }
}
