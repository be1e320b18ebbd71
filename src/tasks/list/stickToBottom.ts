/** Keeps a growing list scrolled to its end if the user has scrolled there. Returns a function that stops this. */
export function stickToBottom(list: HTMLElement): () => void {
  const view = list.parentElement!
  const endMarker = view.appendChild(document.createElement('i'))
  let isAtEnd = false
  const endObserver = new IntersectionObserver(
    ([entry]) => {
      isAtEnd = entry!.isIntersecting
    },
    { root: view, rootMargin: '0px 0px 24px' },
  )
  const sizeObserver = new ResizeObserver(() => {
    if (isAtEnd && view.scrollTop > 0) view.scrollTop = view.scrollHeight
  })
  // Users who expand a card want to read it from its start.
  const handleClick = ({ target }: Event) => {
    if ((target as Element).closest('[aria-expanded="false"]')) isAtEnd = false
  }
  endObserver.observe(endMarker)
  sizeObserver.observe(list)
  list.addEventListener('click', handleClick)
  return () => {
    endObserver.disconnect()
    sizeObserver.disconnect()
    list.removeEventListener('click', handleClick)
    endMarker.remove()
  }
}
