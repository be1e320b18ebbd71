// Injected into third-party pages before their own scripts. Tells the app what it can't find out from outside, and
// receives taps from it. The page's scripts can fake these messages, so the app must not trust them: it opens a link
// only after a tap or key press, see `isOpenedByUser`.
;(() => {
  const notifyApp = (message) => parent.postMessage(message, '*')

  const sendHeight = () => notifyApp({ height: document.body.scrollHeight })
  const measure = () => {
    if (document.body.scrollHeight > 0) sendHeight()
    // On a busy phone, the page may not have been laid out yet and has no height.
    else requestAnimationFrame(sendHeight)
  }
  addEventListener('load', () => setTimeout(measure, 100))

  // Images, styles, scripts or fonts that failed to load
  const reportMissingFile = () => notifyApp({ isIncomplete: true })
  addEventListener('error', ({ target }) => target instanceof Element && reportMissingFile(), true)
  document.fonts.addEventListener('loadingerror', reportMissingFile)

  // Stops scripts from navigating away, which would add a history entry for the phone's back button.
  addEventListener('beforeunload', () => setTimeout(() => stop()))

  // Links open outside this frame, where they would replace the page.
  addEventListener('click', (event) => {
    const link = event.target instanceof Element && event.target.closest('a[href]')
    if (!link || event.defaultPrevented) return
    event.preventDefault()
    notifyApp({ link: link.href })
  })

  addEventListener('message', ({ source, data }) => {
    const isFromApp = source === parent.parent
    if (!isFromApp) return
    const { x, y } = data.tap
    const target = document.elementFromPoint(x, y)
    const details = { bubbles: true, cancelable: true, composed: true, view: window, clientX: x, clientY: y }
    target?.dispatchEvent(new PointerEvent('pointerdown', details))
    target?.dispatchEvent(new PointerEvent('pointerup', details))
    target?.dispatchEvent(new MouseEvent('click', details))
  })
})()
