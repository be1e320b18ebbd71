import { type RefObject, useLayoutEffect } from 'react'

const waiting = new Set<HTMLElement>()

/** A text of several lines takes no more room than its longest one. All that are drawn together are measured at once. */
export function useTightLines(element: RefObject<HTMLElement | null>, text: string): void {
  // biome-ignore lint/correctness/useExhaustiveDependencies: another text has other lines
  useLayoutEffect(() => {
    const { current } = element
    if (!current) return
    current.style.width = ''
    if (waiting.size === 0) queueMicrotask(tighten)
    waiting.add(current)
  }, [element, text])
}

function tighten(): void {
  const widths = [...waiting].map((element) => {
    const range = document.createRange()
    range.selectNodeContents(element)
    const lines = [...range.getClientRects()]
    const top = lines[0]?.top ?? 0
    if (lines.every((line) => line.top < top + line.height / 2)) return undefined
    const width = Math.max(...lines.map(({ right }) => right)) - Math.min(...lines.map(({ left }) => left))
    // It grows with the letters when the phone is turned, and the lines stay as they are.
    return `${(Math.ceil(width) + 1) / Number.parseFloat(getComputedStyle(element).fontSize)}em`
  })
  const elements = [...waiting]
  waiting.clear()
  for (const [index, width] of widths.entries()) {
    if (width) elements[index]!.style.width = width
  }
}
