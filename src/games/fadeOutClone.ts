/** Fades out an element that is being removed. A clone is animated, and taps already reach the content below it. */
export function fadeOutClone(element: HTMLElement, duration: number): void {
  const clone = element.cloneNode(true) as HTMLElement
  clone.inert = true
  element.after(clone)
  for (const animation of clone.getAnimations({ subtree: true })) animation.cancel()
  clone.animate({ opacity: 0 }, { duration, easing: 'ease-out' }).onfinish = () => clone.remove()
}
