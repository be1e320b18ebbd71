import type { HTMLAttributes, KeyboardEvent, MouseEvent, ReactNode } from 'react'
import styles from './TapHigh.module.css'

interface Props extends Omit<HTMLAttributes<HTMLDivElement>, 'onClick'> {
  /** If missing, the element isn't interactive. */
  onTap?: (() => void) | undefined
  children?: ReactNode
}

/** Makes any content tappable, with a pressed state. Can be nested, because taps don't bubble. */
export function TapHigh({ onTap, className = '', children, ...attributes }: Props) {
  if (!onTap) {
    return (
      <div className={className} {...attributes}>
        {children}
      </div>
    )
  }
  const handleTap = (event: MouseEvent | KeyboardEvent) => {
    event.stopPropagation()
    onTap()
  }
  const handleKeyDown = (event: KeyboardEvent) => {
    if (event.target !== event.currentTarget || !['Enter', ' '].includes(event.key)) return
    event.preventDefault()
    handleTap(event)
  }
  return (
    <div
      role="button"
      tabIndex={0}
      data-tap
      className={`${styles.tap} ${className}`}
      onClick={handleTap}
      onKeyDown={handleKeyDown}
      {...attributes}
    >
      {children}
    </div>
  )
}
