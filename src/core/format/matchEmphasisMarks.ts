export interface EmphasisMark {
  /** As it is written, such as "**". */
  mark: string
  start: number
}

/** Two marks that are the same, with what lies between them. */
export interface EmphasisPair extends EmphasisMark {
  /** Where the second one begins. */
  end: number
}

/** One that waits for its other half. */
interface OpenMark extends EmphasisMark {
  /** Or in a sum: there, it mostly means itself, as in "tod*s" or "a**2 + b**2". */
  isInWord: boolean
}

/** Whatever isn't simply a word. */
const tokenPattern = new RegExp(
  [
    // "\*", code and web addresses hold no marks.
    '\\\\.',
    '(?<!`)(?<ticks>`+)(?!`)[^]*?[^`]\\k<ticks>(?!`)',
    '(?:https?://|www\\.)(?:[^\\s*~]|~(?!~))*[^\\s*~_]',
    // Nor are these any: "138****5678", "Name: ____", "2*3", "(*)", "*.*", "*.log", "^_^", "snake_case"
    '\\*{4,}|_{4,}|~{3,}',
    '(?<=\\p{N})\\*(?=\\p{N})',
    '\\(\\*\\)',
    '\\*\\.(?:\\*|\\w[\\w.]*(?![\\w.*]))',
    '(?<=[\\p{S}-])_(?=[\\p{S}-])',
    '(?<=[\\p{L}\\p{N}])_+(?=[\\p{L}\\p{N}])',
    '(?<blanks>\\s+)',
    // A "~" at the end may be half of "~~".
    '(?<marks>\\*+|_+|~~|~$)',
    '(?<begunCode>(?<!\\w)`+)',
  ].join('|'),
  'giu',
)

/** Nobody stresses words within words within words: what has waited longer has no other half. */
const maxOpenMarks = 10

/**
 * Finds what is stressed in a paragraph, an item of a list or a cell. A mark ends what the nearest one like
 * it has begun; where none has, it begins something itself, and waits. While the text is growing, code may
 * wait, too.
 */
export function matchEmphasisMarks(
  text: string,
  isGrowing = false,
): { pairs: EmphasisPair[]; waiting: EmphasisMark[] } {
  const pairs: EmphasisPair[] = []
  const waiting: OpenMark[] = []
  let wordStart = 0
  for (const { 0: piece, index: start, groups = {} } of text.matchAll(tokenPattern)) {
    const { blanks, marks, begunCode } = groups
    const end = start + piece.length
    if (blanks) wordStart = end
    if (marks) {
      const { begins, ends, isInWord } = markRole(marks, text.charAt(start - 1), text.charAt(end))
      const mark = { mark: marks, start, isInWord }
      const ended = ends ? closeMarks(mark, waiting, wordStart) : []
      pairs.push(...ended)
      // As the second star of "*Liebe Kolleg*innen*"
      const meansItself = isInWord && waiting.some((other) => other.mark === marks && !other.isInWord)
      if (begins && ended.length === 0 && !meansItself) waiting.push(mark)
      if (waiting.length > maxOpenMarks) waiting.shift()
    }
    if (begunCode && isGrowing) {
      waiting.push({ mark: begunCode, start, isInWord: false })
      break
    }
  }
  return { pairs, waiting: waiting.filter(({ isInWord }) => !isInWord) }
}

/** Of scripts in which nothing is joined to a word, as "and" is in Arabic. */
const spacedScriptLetter = /[\p{sc=Latn}\p{sc=Grek}\p{sc=Cyrl}\p{N}]/u

// The signs around the star of a note, or of whatever else stands for itself: "9 €*.", "4*/5*", "SELECT *, a.*"
const footnoteContext = new RegExp(
  `.[,)]$|^(?:${spacedScriptLetter.source}|[)%\\p{Sc}])[^\\p{L}\\p{N}]$`,
  'u',
)

// The signs around what draws a word out: "네~~! 좋아요~~^^". Of most emoji, only half is seen.
const drawnOutContext = /[^\s*_][,.:;!?)^…，。！？\p{Cs}\p{Extended_Pictographic}]$/u

/** What marks may do between two signs. Behind the last one, anything may follow. */
function markRole(marks: string, before: string, after: string) {
  const isNoteOrDrawl =
    marks !== '**' && (marks === '~~' ? drawnOutContext : footnoteContext).test(before + after)
  // "f(*a, *b)", "@_ana, @_ben"
  const isName = (before === '(' || marks[0] === '_') && spacedScriptLetter.test(after)
  const isInWord = (before === ')' || spacedScriptLetter.test(before)) && spacedScriptLetter.test(after)
  return {
    begins: !/\s/.test(after) && !isNoteOrDrawl,
    ends: /\S/.test(before) && !isName,
    // Two together are hardly ever anything else, but for powers.
    isInWord: isInWord && (marks === '*' || /\p{N}/u.test(before + after)),
  }
}

/** What has found its other half waits no longer, nor does what was begun in between. */
function closeMarks(last: OpenMark, waiting: OpenMark[], wordStart: number): EmphasisPair[] {
  const place = waiting.findLastIndex((first) => isMatchingPair(first, last, wordStart))
  const first = waiting[place]
  if (!first) return []
  // Of "***a***", first "**a**" is read, then the stars around it.
  const mark = last.mark.slice(0, Math.min(first.mark.length, 2))
  const outer = first.mark.slice(mark.length)
  const rest = last.mark.slice(mark.length)
  waiting.length = place
  if (outer) waiting.push({ ...first, mark: outer })
  const pair = { mark, start: first.start + outer.length, end: last.start }
  return rest
    ? [pair, ...closeMarks({ ...last, mark: rest, start: last.start + mark.length }, waiting, wordStart)]
    : [pair]
}

/** One of the two stands at the edge of a word; a single star within a word has its other half in that word. */
function isMatchingPair(first: OpenMark, last: OpenMark, wordStart: number): boolean {
  if (first.mark[0] !== last.mark[0] || (first.isInWord && last.isInWord)) return false
  // "***" is "*" and "**".
  if (first.mark !== last.mark && first.mark.length !== 3 && last.mark.length !== 3) return false
  return last.mark.length > 1 || first.start >= wordStart || !(first.isInWord || last.isInWord)
}
