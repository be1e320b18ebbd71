// Whoever was signed in needs the home page's code beside that of the start, not after it.
try {
  if (/\bid\b/.test(localStorage.getItem('zorvi.userInfoData'))) {
    for (const link of document.querySelectorAll('link[data-home]')) link.rel = link.dataset.home
  }
} catch {
  // The browser keeps no data of sites: nobody was signed in.
}

// Whoever comes for the first time while a version is being uploaded may get the app's page, or nothing, for a file, and on a
// bad line one may be lost. No service worker is there to put it right, and the browser would keep to the page for as long as
// the server said.
addEventListener('load', () => {
  import(document.querySelector('script[type=module][src]').src).then(
    retryStylesheet,
    reloadAfterFailedImport,
  )
})

async function retryStylesheet() {
  // Any name of the app's look will do.
  if (getComputedStyle(document.documentElement).getPropertyValue('--sans')) return
  await refetchMissingFiles().catch(() => {})
  const style = document.querySelector('link[rel=stylesheet]')
  style.replaceWith(style.cloneNode())
  // The line may have broken again.
  setTimeout(retryStylesheet, 3000)
}

async function reloadAfterFailedImport({ message }) {
  // Otherwise the app itself has failed, and would again.
  if (!/dynamically imported module|module script/.test(message)) return
  // Without a network the browser says so in place of the app, and opens it once there is one.
  await refetchMissingFiles().catch(() => {})
  setTimeout(() => location.reload(), 3000)
}

async function refetchMissingFiles() {
  const isThere = async ({ src, href }, cache) => {
    const response = await fetch(src || href, { cache })
    await response.blob()
    return response.ok && !response.headers.get('Content-Type')?.startsWith('text/html')
  }
  for (const file of document.querySelectorAll('[crossorigin]')) {
    if (!(await isThere(file, 'default'))) await isThere(file, 'reload')
  }
}
