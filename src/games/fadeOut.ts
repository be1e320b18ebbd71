/** What is just being removed fades, while what lies beneath it is free already. */
export function fadeOut(element: HTMLElement, duration: number): void {
  const last = element.cloneNode(true) as HTMLElement
  last.inert = true
  element.after(last)
  for (const animation of last.getAnimations({ subtree: true })) animation.cancel()
  last.animate({ opacity: 0 }, { duration, easing: 'ease-out' }).onfinish = () => last.remove()
}
