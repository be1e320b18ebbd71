import type { HTMLAttributes, KeyboardEvent, MouseEvent, ReactNode } from 'react'
import styles from './TapHigh.module.css'

interface Props extends Omit<HTMLAttributes<HTMLDivElement>, 'onClick'> {
  /** Without it the child just shows. */
  onTap?: (() => void) | undefined
  children?: ReactNode
}

/**
 * Makes anything tappable: it answers the finger at once, and keeps the tap to itself.
 * One may lie within another.
 */
export function TapHigh({ onTap, className = '', children, ...attributes }: Props) {
  if (!onTap) {
    return (
      <div className={className} {...attributes}>
        {children}
      </div>
    )
  }
  const tap = (event: MouseEvent | KeyboardEvent) => {
    event.stopPropagation()
    onTap()
  }
  const keyDown = (event: KeyboardEvent) => {
    if (event.target !== event.currentTarget || !['Enter', ' '].includes(event.key)) return
    event.preventDefault()
    tap(event)
  }
  return (
    <div
      role="button"
      tabIndex={0}
      data-tap
      className={`${styles.tap} ${className}`}
      onClick={tap}
      onKeyDown={keyDown}
      {...attributes}
    >
      {children}
    </div>
  )
}
