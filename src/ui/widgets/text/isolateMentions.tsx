import type { ReactNode } from 'react'

/** More than fits on two lines. Limits the `<bdi>` elements, because browsers are slow with thousands of them. */
const maxLength = 300

/**
 * Start of a text, for a preview with `dir="auto"`. Wraps mentions in `<bdi>`, so that a leading Latin name doesn't
 * turn an Arabic message left-to-right.
 */
export const isolateMentions = (text: string): ReactNode =>
  text
    .slice(0, maxLength)
    .split(/(?<!\S)([@＠]\S+)/)
    .map((part, index) =>
      // biome-ignore lint/suspicious/noArrayIndexKey: the same mention can occur twice
      index % 2 === 0 ? part : <bdi key={index}>{part}</bdi>,
    )
