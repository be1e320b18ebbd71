import { useLayoutEffect, useRef } from 'react'
import styles from './AutoLineFontSizeText.module.css'

/** Large text if it fits on one line, medium if it fits on two, and otherwise small, with up to three lines. */
export function AutoLineFontSizeText({ text }: { text: string }) {
  const element = useRef<HTMLSpanElement>(null)
  // biome-ignore lint/correctness/useExhaustiveDependencies: measures each new text
  useLayoutEffect(() => scheduleFontSizing(element.current!), [text])
  return (
    <span ref={element} className={styles.text}>
      {text}
    </span>
  )
}

const pendingElements = new Set<HTMLElement>()

/** Measures all texts of a render together, before they are painted, because each measurement forces a layout. */
function scheduleFontSizing(element: HTMLElement): void {
  if (pendingElements.size === 0) {
    queueMicrotask(() => {
      const elements = [...pendingElements]
      pendingElements.clear()
      const longerThanOneLine = resizeAndFindLongerThan(1, elements, 'large')
      for (const element of resizeAndFindLongerThan(2, longerThanOneLine, 'medium'))
        element.dataset.size = 'small'
    })
  }
  pendingElements.add(element)
}

/** Sets the font size of all elements, and returns those whose text then takes up more than `maxLines`. */
function resizeAndFindLongerThan(maxLines: number, elements: HTMLElement[], size: string): HTMLElement[] {
  for (const element of elements) element.dataset.size = size
  return elements.filter((element) => {
    const lineHeight = Number.parseFloat(getComputedStyle(element).lineHeight)
    return Math.round(element.scrollHeight / lineHeight) > maxLines
  })
}
