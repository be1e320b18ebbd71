import { useLayoutEffect, useRef, useState } from 'react'
import styles from './AutoLineFontSizeText.module.css'

/** The largest size at which the text is short; three lines at most. */
export function AutoLineFontSizeText({ text }: { text: string }) {
  const line = useRef<HTMLSpanElement>(null)
  const [size, setSize] = useState<'large' | 'medium' | 'small'>('large')
  // biome-ignore lint/correctness/useExhaustiveDependencies: another text is measured anew
  useLayoutEffect(() => {
    const element = line.current!
    const linesAt = (size: string) => {
      element.dataset.size = size
      return Math.round(element.scrollHeight / Number.parseFloat(getComputedStyle(element).lineHeight))
    }
    const fitting = linesAt('large') <= 1 ? 'large' : linesAt('medium') <= 2 ? 'medium' : 'small'
    element.dataset.size = fitting
    setSize(fitting)
  }, [text])
  return (
    <span ref={line} className={styles.text} data-size={size}>
      {text}
    </span>
  )
}
