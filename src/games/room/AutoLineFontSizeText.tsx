import { useLayoutEffect, useRef } from 'react'
import styles from './AutoLineFontSizeText.module.css'

/** The largest size at which the text is short; three lines at most. */
export function AutoLineFontSizeText({ text }: { text: string }) {
  const line = useRef<HTMLSpanElement>(null)
  // biome-ignore lint/correctness/useExhaustiveDependencies: another text is measured anew
  useLayoutEffect(() => scheduleFontSizing(line.current!), [text])
  return (
    <span ref={line} className={styles.text}>
      {text}
    </span>
  )
}

const pendingElements = new Set<HTMLElement>()

/** All texts that are drawn together are measured together, before they show: each time, the page is laid out anew. */
function scheduleFontSizing(text: HTMLElement): void {
  if (pendingElements.size === 0) {
    queueMicrotask(() => {
      const texts = [...pendingElements]
      pendingElements.clear()
      const tooLong = findTextsLongerThan(1, texts, 'large')
      for (const text of findTextsLongerThan(2, tooLong, 'medium')) text.dataset.size = 'small'
    })
  }
  pendingElements.add(text)
}

function findTextsLongerThan(lines: number, texts: HTMLElement[], size: string): HTMLElement[] {
  for (const text of texts) text.dataset.size = size
  return texts.filter(
    (text) => Math.round(text.scrollHeight / Number.parseFloat(getComputedStyle(text).lineHeight)) > lines,
  )
}
