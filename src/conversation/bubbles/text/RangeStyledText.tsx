import styles from './RangeStyledText.module.css'

interface Props {
  text: string
  /** `undertint` and `italic` contain ranges, each with its first and last index as numbers or strings. */
  styles: Record<string, unknown>
}

type Range = readonly [first: number, last: number]

/** Text in games, which may contain gray and italic ranges. */
export function RangeStyledText({ text, styles: ranges }: Props) {
  return (
    <p className={styles.text}>
      {segmentsOf(text, ranges).map(({ start, text, isGrey, isItalic }) => (
        <span key={start} className={`${isGrey ? styles.grey : ''} ${isItalic ? styles.italic : ''}`}>
          {text}
        </span>
      ))}
    </p>
  )
}

/** Splits the text wherever a range starts or ends. */
export function segmentsOf(text: string, { undertint, italic }: Record<string, unknown>) {
  const [grayRanges, italicRanges] = [rangesIn(undertint), rangesIn(italic)]
  const bounds = [...grayRanges, ...italicRanges].flatMap(([first, last]) => [first, last + 1])
  const starts = [...new Set([0, ...bounds.filter((index) => index > 0 && index < text.length)])].sort(
    (a, b) => a - b,
  )
  return starts.map((start, index) => ({
    start,
    text: text.slice(start, starts[index + 1]),
    isGrey: grayRanges.some((range) => isInRange(range, start)),
    isItalic: italicRanges.some((range) => isInRange(range, start)),
  }))
}

const isInRange = ([first, last]: Range, index: number) => first <= index && index <= last

/** Ignores everything except pairs of integers. */
function rangesIn(value: unknown): Range[] {
  if (!Array.isArray(value)) return []
  return value.flatMap((pair) => {
    const [first, last] = Array.isArray(pair) ? pair.map((index) => Number.parseInt(String(index), 10)) : []
    return Number.isInteger(first) && Number.isInteger(last) ? [[first, last] as Range] : []
  })
}
