/** In pixels. */
const nearly = 24

/** Whoever reads at the end of a list stays there while it grows; whoever reads elsewhere isn't moved. */
export function keepAtEnd(list: HTMLElement): () => void {
  const view = list.parentElement!
  let isAtEnd = false
  const look = () => {
    isAtEnd = view.scrollTop > 0 && view.scrollHeight - view.scrollTop - view.clientHeight < nearly
  }
  const growth = new ResizeObserver(() => {
    if (isAtEnd) view.scrollTop = view.scrollHeight
  })
  growth.observe(list)
  view.addEventListener('scroll', look, { passive: true })
  return () => {
    growth.disconnect()
    view.removeEventListener('scroll', look)
  }
}
