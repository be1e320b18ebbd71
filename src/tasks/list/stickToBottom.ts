/** Keeps the parent of growing content scrolled to the end once the user scrolls there. Returns a cleanup function. */
export function stickToBottom(content: HTMLElement): () => void {
  const view = content.parentElement!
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
  sizeObserver.observe(content)
  content.addEventListener('click', handleClick)
  return () => {
    endObserver.disconnect()
    sizeObserver.disconnect()
    content.removeEventListener('click', handleClick)
    endMarker.remove()
  }
}
