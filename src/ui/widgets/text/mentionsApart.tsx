import type { ReactNode } from 'react'

/** For a text with `dir="auto"`: the name behind an "@" says nothing of the way that the words behind it run. */
export const mentionsApart = (text: string): ReactNode =>
  text.split(/(?<!\S)([@＠]\S+)/).map((piece, index) =>
    // biome-ignore lint/suspicious/noArrayIndexKey: the pieces have no identity but their place
    index % 2 === 0 ? piece : <bdi key={index}>{piece}</bdi>,
  )
