/** Whoever has scrolled to the end of a list stays there while it grows; whoever reads elsewhere isn't moved. */
export function stickToBottom(list: HTMLElement): () => void {
  const view = list.parentElement!
  const end = view.appendChild(document.createElement('i'))
  let isAtEnd = false
  const sight = new IntersectionObserver(
    ([entry]) => {
      isAtEnd = entry!.isIntersecting
    },
    { root: view, rootMargin: '0px 0px 24px' },
  )
  const growth = new ResizeObserver(() => {
    if (isAtEnd && view.scrollTop > 0) view.scrollTop = view.scrollHeight
  })
  // What somebody unfolds, they want to read from its beginning.
  const leave = ({ target }: Event) => {
    if ((target as Element).closest('[aria-expanded="false"]')) isAtEnd = false
  }
  sight.observe(end)
  growth.observe(list)
  list.addEventListener('click', leave)
  return () => {
    sight.disconnect()
    growth.disconnect()
    list.removeEventListener('click', leave)
    end.remove()
  }
}
