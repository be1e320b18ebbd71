/*
 * Renders text in which given words are tappable. `splitAtLinks` walks through the text with a
 * cursor, yielding plain text and buttons in turn, and `nextLink` finds the nearest word from
 * there.
 */
import type { ReactNode } from 'react'
import styles from './RichTextWithLinks.module.css'

interface Props {
  text: string
  /** Tap handlers by word. Every occurrence of the word in the text becomes a link. */
  links: ReadonlyMap<string, () => void>
  className?: string
}

export function RichTextWithLinks({ text, links, className = '' }: Props) {
  return <span className={`${styles.text} ${className}`}>{[...splitAtLinks(text, links)]}</span>
}

function* splitAtLinks(text: string, links: ReadonlyMap<string, () => void>): Generator<ReactNode> {
  let cursor = 0
  while (cursor < text.length) {
    const next = nextLink(text, links, cursor)
    yield text.slice(cursor, next?.start)
    if (!next) return
    yield (
      <button key={next.start} type="button" className={styles.link} onClick={links.get(next.word)}>
        {next.word}
      </button>
    )
    // Continues after the word, so links never overlap. In "Agree to Terms", "Terms" starts at 9
    // and the cursor moves to 14, the end.
    cursor = next.start + next.word.length
  }
}

/**
 * Empty words count as not found, or the cursor would never advance. If two words start at the
 * same place, the first in the map wins.
 */
function nextLink(text: string, links: ReadonlyMap<string, () => void>, from: number) {
  return [...links.keys()]
    .map((word) => ({ word, start: word ? text.indexOf(word, from) : -1 }))
    .filter(({ start }) => start >= 0)
    .sort((a, b) => a.start - b.start)[0]
}
