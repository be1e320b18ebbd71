// Whoever was signed in needs the home page's code beside that of the start, not after it.
try {
  if (/\bid\b/.test(localStorage.getItem('zorvi.userInfoData'))) {
    for (const link of document.querySelectorAll('link[data-home]')) link.rel = link.dataset.home
  }
} catch {
  // The browser keeps no data of sites: nobody was signed in.
}

// Whoever comes for the first time while a version is being uploaded may get the app's page, or nothing, for a script. No
// service worker is there to put it right, and the browser would keep to that answer for as long as the server said.
addEventListener('load', () => import(document.querySelector('script[type=module]').src).catch(startAnew))

async function startAnew() {
  const isThere = async ({ src, href }, cache) => {
    const response = await fetch(src || href, { cache })
    await response.blob()
    return response.ok && !response.headers.get('Content-Type')?.startsWith('text/html')
  }
  let wasMissing = false
  for (const file of document.querySelectorAll('[crossorigin]')) {
    if (await isThere(file, 'default')) continue
    wasMissing = true
    await isThere(file, 'reload')
  }
  // Otherwise the app itself has failed, and would again.
  if (wasMissing) setTimeout(() => location.reload(), 3000)
}
