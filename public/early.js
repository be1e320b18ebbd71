// Whoever was signed in needs the home page's code beside that of the start, not after it.
try {
  if (/\bid\b/.test(localStorage.getItem('zorvi.userInfoData'))) {
    for (const link of document.querySelectorAll('link[data-home]')) link.rel = link.dataset.home
  }
} catch {
  // The browser keeps no data of sites: nobody was signed in.
}
