import { markRole } from './markRole'

export interface Mark {
  /** As it is written, such as "**". */
  mark: string
  start: number
}

/** Two marks that are the same, with what lies between them. */
export interface MarkPair extends Mark {
  /** Where the second one begins. */
  end: number
}

/** One that waits for its other half. */
interface WaitingMark extends Mark {
  isInWord: boolean
  /** Where the word begins in which it stands. */
  word: number
}

/** Whatever isn't simply a word. */
const pieces = new RegExp(
  [
    // "\*", code and web addresses hold no marks.
    '\\\\.',
    '(?<!`)(?<ticks>`+)(?!`)[^]*?[^`]\\k<ticks>(?!`)',
    '(?:https?://|www\\.)(?:[^\\s*~]|~(?!~))*[^\\s*~_]',
    // Nor are these any: "138****5678", "Name: ____"
    '\\*{4,}|_{4,}|~{3,}',
    '(?<blanks>\\s+)',
    '(?<marks>\\*+|_+|~~|~$)',
    '(?<begunCode>(?<!\\w)`+)',
  ].join('|'),
  'gi',
)

/** Nobody stresses words within words within words: what has waited longer has no other half. */
const deepest = 10

/**
 * Finds what is stressed in a paragraph, an item of a list or a cell. A mark ends what the nearest one like
 * it has begun; where none has, it begins something itself, and waits. While the text is growing, code may
 * wait, too.
 */
export function pairedMarks(text: string, isGrowing = false): { pairs: MarkPair[]; waiting: Mark[] } {
  const pairs: MarkPair[] = []
  const waiting: WaitingMark[] = []
  let word = 0
  for (const { 0: piece, index: start, groups = {} } of text.matchAll(pieces)) {
    const { ticks, blanks, marks, begunCode } = groups
    const end = start + piece.length
    if (ticks) pairs.push({ mark: ticks, start, end: end - ticks.length })
    if (blanks) word = end
    if (marks) {
      const { begins, ends, isInWord } = markRole(marks, text.charAt(start - 1), text.slice(end, end + 2))
      const mark = { mark: marks, start, isInWord, word }
      if (ends) pairs.push(...endedBy(mark, waiting))
      // As the second star of "*Liebe Kolleg*innen*"
      const meansItself = isInWord && waiting.some((other) => !other.isInWord && other.mark[0] === marks[0])
      if (begins && mark.mark && !meansItself) waiting.push(mark)
      if (waiting.length > deepest) waiting.splice(Math.max(0, waiting.findIndex(inWord)), 1)
    }
    if (begunCode && isGrowing) {
      waiting.push({ mark: begunCode, start, isInWord: false, word })
      break
    }
  }
  return { pairs, waiting: waiting.filter((mark) => !inWord(mark)) }
}

const inWord = ({ isInWord }: WaitingMark) => isInWord

/** What has found its other half waits no longer, nor does what was begun in between. */
function endedBy(last: WaitingMark, waiting: WaitingMark[]): MarkPair[] {
  const pairs: MarkPair[] = []
  while (last.mark) {
    const place = waiting.findLastIndex((first) => belong(first, last))
    const first = waiting[place]
    if (!first) break
    // "***a***" is "**a**" between two stars.
    const mark = last.mark.slice(0, Math.min(first.mark.length, 2))
    first.mark = first.mark.slice(mark.length)
    pairs.push({ mark, start: first.start + first.mark.length, end: last.start })
    last.mark = last.mark.slice(mark.length)
    last.start += mark.length
    waiting.length = first.mark ? place + 1 : place
  }
  return pairs
}

/**
 * In words and sums these signs mostly mean themselves, as in "tod*s" or "a**2 + b**2": there, they are marks
 * only together with one at the edge of a word, and a single star only with one of the same word.
 */
function belong(first: WaitingMark, last: WaitingMark): boolean {
  if (first.mark[0] !== last.mark[0] || (first.isInWord && last.isInWord)) return false
  // "***" is "*" and "**".
  if (first.mark !== last.mark && first.mark.length !== 3 && last.mark.length !== 3) return false
  return last.mark.length > 1 || first.word === last.word || !(first.isInWord || last.isInWord)
}
