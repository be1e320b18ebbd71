import type { ReactNode } from 'react'

/** More than two lines hold. Somebody may have sent thousands of mentions, with which browsers are slow. */
const maxLength = 300

/**
 * The beginning of a text, for a line or two with `dir="auto"`: the name behind an "@" says nothing of the way that the
 * words behind it run.
 */
export const isolateMentions = (text: string): ReactNode =>
  text
    .slice(0, maxLength)
    .split(/(?<!\S)([@＠]\S+)/)
    .map((piece, index) =>
      // biome-ignore lint/suspicious/noArrayIndexKey: the pieces have no identity but their place
      index % 2 === 0 ? piece : <bdi key={index}>{piece}</bdi>,
    )
