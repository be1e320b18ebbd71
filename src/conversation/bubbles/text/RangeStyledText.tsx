import styles from './RangeStyledText.module.css'

interface Props {
  text: string
  /** Under "undertint" and "italic", the first and last place of each stretch, in numbers or texts. */
  styles: Record<string, unknown>
}

type Range = readonly [first: number, last: number]

/** How games tell: with asides in grey and words that lean. */
export function RangeStyledText({ text, styles: stretches }: Props) {
  return (
    <p className={styles.text}>
      {segmentsOf(text, stretches).map(({ start, text, isGrey, isItalic }) => (
        <span key={start} className={`${isGrey ? styles.grey : ''} ${isItalic ? styles.italic : ''}`}>
          {text}
        </span>
      ))}
    </p>
  )
}

export function segmentsOf(text: string, { undertint, italic }: Record<string, unknown>) {
  const [grey, leaning] = [rangesIn(undertint), rangesIn(italic)]
  const bounds = [...grey, ...leaning].flatMap(([first, last]) => [first, last + 1])
  const cuts = [...new Set([0, ...bounds.filter((at) => at > 0 && at < text.length)])].sort((a, b) => a - b)
  return cuts.map((start, index) => ({
    start,
    text: text.slice(start, cuts[index + 1]),
    isGrey: grey.some((range) => isInRange(range, start)),
    isItalic: leaning.some((range) => isInRange(range, start)),
  }))
}

const isInRange = ([first, last]: Range, place: number) => first <= place && place <= last

/** What is no pair of whole numbers styles nothing. */
function rangesIn(value: unknown): Range[] {
  if (!Array.isArray(value)) return []
  return value.flatMap((pair) => {
    const [first, last] = Array.isArray(pair) ? pair.map((place) => Number.parseInt(String(place), 10)) : []
    return Number.isInteger(first) && Number.isInteger(last) ? [[first, last] as Range] : []
  })
}
