import { useLayoutEffect, useRef } from 'react'
import styles from './WheelPicker.module.css'

interface Props {
  /** What is chosen with it. */
  label: string
  items: readonly string[]
  selectedIndex: number
  onSelect: (index: number) => void
}

/** A wheel to turn until the right item stands in the band at its middle. */
export function WheelPicker({ label, items, selectedIndex, onSelect }: Props) {
  const wheel = useRef<HTMLDivElement>(null)
  /** After a tap the wheel turns by itself: what it passes isn't chosen. */
  const isTurning = useRef(false)
  const itemHeight = () => wheel.current!.firstElementChild!.clientHeight

  // biome-ignore lint/correctness/useExhaustiveDependencies: from then on the finger turns it
  useLayoutEffect(() => {
    wheel.current!.scrollTop = selectedIndex * itemHeight()
  }, [])

  const scrolled = () => {
    const index = Math.round(wheel.current!.scrollTop / itemHeight())
    if (!isTurning.current && index !== selectedIndex && items[index] !== undefined) onSelect(index)
  }
  /** It counts at once: whoever is quick closes the wheel before it gets there. */
  const tap = (index: number) => {
    if (index === selectedIndex) return
    isTurning.current = true
    onSelect(index)
    wheel.current!.scrollTo({ top: index * itemHeight(), behavior: 'smooth' })
  }
  return (
    <div className={styles.frame}>
      <div
        ref={wheel}
        className={styles.wheel}
        role="listbox"
        aria-label={label}
        tabIndex={0}
        onScroll={scrolled}
        onScrollEnd={() => {
          isTurning.current = false
          scrolled()
        }}
      >
        {items.map((item, index) => (
          // biome-ignore lint/a11y: the arrow keys turn the wheel itself
          <div
            key={item}
            className={styles.item}
            role="option"
            aria-selected={index === selectedIndex}
            onClick={() => tap(index)}
          >
            <span>{item}</span>
          </div>
        ))}
      </div>
    </div>
  )
}
