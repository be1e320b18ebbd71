import { type CSSProperties, useEffect, useRef } from 'react'
import { vibration } from '../../../platform/vibration/vibration'
import { claimPointerEvent, useDrag } from '../../../ui/gestures/useDrag'
import styles from './LetterIndex.module.css'
import { letterAt } from './letterAt'

interface Props {
  letters: readonly string[]
  /** Called once for each letter that the finger reaches. */
  onLetterChange: (letter: string) => void
}

/** Alphabet at the edge of a long list. Dragging over it scrolls the list to the letter under the finger. */
export function LetterIndex({ letters, onLetterChange }: Props) {
  const current = useRef('')
  const index = useRef<HTMLDivElement>(null)
  const updateLetter = ({ clientY }: PointerEvent) => {
    const { top, height } = index.current!.getBoundingClientRect()
    const letter = letterAt(clientY - top, height, letters)
    if (!letter || letter === current.current) return
    current.current = letter
    vibration.vibrate(10)
    onLetterChange(letter)
  }
  const attach = useDrag({
    shouldStart(event) {
      current.current = ''
      claimPointerEvent(event)
      updateLetter(event)
      return true
    },
    onMove: (_, event) => updateLetter(event),
  })
  useEffect(() => attach(index.current), [attach])
  return (
    <div
      ref={index}
      className={styles.index}
      style={{ '--letters': letters.length } as CSSProperties}
      aria-hidden
      onMouseDown={(event) => event.preventDefault()}
    >
      {letters.map((letter) => (
        <span key={letter}>{letter}</span>
      ))}
    </div>
  )
}
