// Runs first in each foreign page: tells the app what it can't find out from outside, and passes on its taps. The page
// itself could say the same things, so the app believes none of it further than it matters to that page.
;(() => {
  const tell = (message) => parent.postMessage(message, '*')

  const tellHeight = () => tell({ height: document.body.scrollHeight })
  const measure = () => {
    if (document.body.scrollHeight > 0) tellHeight()
    // On a busy phone the browser may not have drawn this page yet: until then nothing in it has a height.
    else requestAnimationFrame(tellHeight)
  }
  addEventListener('load', () => setTimeout(measure, 100))

  // A picture, a style or a typeface can't be had.
  const miss = () => tell({ isIncomplete: true })
  addEventListener('error', ({ target }) => target instanceof Element && miss(), true)
  document.fonts.addEventListener('loadingerror', miss)

  // A script that leads elsewhere is halted on its way: arrived, it would have taken a step of the phone's back button.
  addEventListener('beforeunload', () => setTimeout(() => stop()))

  // A link opens outside: in here it would take the page's place.
  addEventListener('click', (event) => {
    const link = event.target instanceof Element && event.target.closest('a[href]')
    if (!link || event.defaultPrevented) return
    event.preventDefault()
    tell({ link: link.href })
  })

  addEventListener('message', ({ source, data }) => {
    if (source !== parent.parent) return
    const { x, y } = data.tap
    const target = document.elementFromPoint(x, y)
    const details = { bubbles: true, cancelable: true, composed: true, view: window, clientX: x, clientY: y }
    target?.dispatchEvent(new PointerEvent('pointerdown', details))
    target?.dispatchEvent(new PointerEvent('pointerup', details))
    target?.dispatchEvent(new MouseEvent('click', details))
  })
})()
