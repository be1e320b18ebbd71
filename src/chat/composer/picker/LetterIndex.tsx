/*
 * Turns the height of a finger on a strip of letters into one of them, and reports it with a short
 * vibration when it differs from the last one reported. A press starts afresh and captures the
 * pointer; the moves after it go through the same `follow`.
 */
import { type CSSProperties, type PointerEvent, useRef } from 'react'
import { vibration } from '../../../platform/vibration/vibration'
import styles from './LetterIndex.module.css'
import { letterAt } from './letterAt'

interface Props {
  letters: readonly string[]
  /** Once for each letter that the finger reaches. */
  onLetter: (letter: string) => void
}

/** The letters of a long list along its edge: a finger on them takes the list there. */
export function LetterIndex({ letters, onLetter }: Props) {
  const current = useRef('')
  const follow = ({ currentTarget, clientY }: PointerEvent) => {
    const { top, height } = currentTarget.getBoundingClientRect()
    const letter = letterAt(clientY - top, height, letters)
    if (!letter || letter === current.current) return
    current.current = letter
    vibration.vibrate(10)
    onLetter(letter)
  }
  return (
    <div
      className={styles.index}
      style={{ '--letters': letters.length } as CSSProperties}
      aria-hidden
      onTouchStart={(event) => event.stopPropagation()}
      onMouseDown={(event) => event.preventDefault()}
      onPointerDown={(event) => {
        // Forgotten at each press, so that a second tap on the same letter reports it again.
        current.current = ''
        // With the capture, moves still arrive when the finger slides off the narrow strip
        // sideways.
        event.currentTarget.setPointerCapture(event.pointerId)
        follow(event)
      }}
      onPointerMove={(event) => event.buttons > 0 && follow(event)}
    >
      {letters.map((letter) => (
        <span key={letter}>{letter}</span>
      ))}
    </div>
  )
}
