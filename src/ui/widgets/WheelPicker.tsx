import { useLayoutEffect, useRef } from 'react'
import styles from './WheelPicker.module.css'

interface Props {
  /** For screen readers. */
  label: string
  items: readonly string[]
  selectedIndex: number
  onSelect: (index: number) => void
}

/** Scroll wheel that selects the item in the middle. */
export function WheelPicker({ label, items, selectedIndex, onSelect }: Props) {
  const wheel = useRef<HTMLDivElement>(null)
  /** True while scrolling to a tapped item. The items in between aren't selected. */
  const isAutoScrolling = useRef(false)
  const itemHeight = () => wheel.current!.firstElementChild!.clientHeight

  // biome-ignore lint/correctness/useExhaustiveDependencies: only sets the initial position
  useLayoutEffect(() => {
    wheel.current!.scrollTop = selectedIndex * itemHeight()
  }, [])

  const selectCentered = () => {
    const index = Math.round(wheel.current!.scrollTop / itemHeight())
    const isOtherItem = index !== selectedIndex && items[index] !== undefined
    if (!isAutoScrolling.current && isOtherItem) onSelect(index)
  }
  /** Selects the item right away, because the user may close the picker before the wheel gets there. */
  const selectAndScrollTo = (index: number) => {
    if (index === selectedIndex) return
    isAutoScrolling.current = true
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
        onScroll={selectCentered}
        onScrollEnd={() => {
          isAutoScrolling.current = false
          selectCentered()
        }}
      >
        {items.map((item, index) => (
          // biome-ignore lint/a11y: the arrow keys scroll the wheel itself
          <div
            key={item}
            className={styles.item}
            role="option"
            aria-selected={index === selectedIndex}
            onClick={() => selectAndScrollTo(index)}
          >
            <span>{item}</span>
          </div>
        ))}
      </div>
    </div>
  )
}
