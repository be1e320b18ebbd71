export interface EmphasisMark {
  /** As written, for example "**". */
  mark: string
  start: number
}

/** An opening mark and its identical closing mark. */
export interface EmphasisPair extends EmphasisMark {
  /** Where the closing mark starts. */
  end: number
}

/** An opening mark whose closing mark hasn't been found yet. */
interface OpenMark extends EmphasisMark {
  /** Within a word or a formula, it's usually a literal character: "tod*s", "a**2 + b**2". */
  isInWord: boolean
}

/** Everything except plain words. */
const tokenPattern = new RegExp(
  [
    // "\*", code and URLs contain no marks.
    '\\\\.',
    '(?<!`)(?<ticks>`+)(?!`)[^]*?[^`]\\k<ticks>(?!`)',
    '(?:https?://|www\\.)(?:[^\\s*~]|~(?!~))*[^\\s*~_]',
    // These aren't marks, either: "138****5678", "Name: ____", "2*3", "(*)", "*.*", "*.log", "^_^", "snake_case"
    '\\*{4,}|_{4,}|~{3,}',
    '(?<=\\p{N})\\*(?=\\p{N})',
    '\\(\\*\\)',
    // "*.*" at the end of emphasis: "**Delete *.***"
    '(?<!\\S)\\*\\.\\*(?=\\*{1,3}(?![\\w.*]))',
    '\\*\\.[a-z\\d*][\\w.]*(?![\\w.*])',
    '(?<=[\\p{S}-])_(?=[\\p{S}-])',
    '(?<=[\\p{L}\\p{N}])_+(?=[\\p{L}\\p{N}])',
    '(?<blanks>\\s+)',
    // A "~" at the end may be half of "~~".
    '(?<marks>\\*+|_+|~~|~$)',
    '(?<openCode>(?<!\\w)`+)',
  ].join('|'),
  'giu',
)

/** Nobody nests emphasis this deep, so older marks must be literal characters. */
const maxOpenMarks = 10

/**
 * Finds the emphasis in a paragraph, list item or table cell. A mark closes the nearest identical open mark. If there
 * is none, it becomes an open mark itself. While the text is streaming, code can be open, too.
 */
export function matchEmphasisMarks(
  text: string,
  { isStreaming = false } = {},
): { pairs: EmphasisPair[]; openMarks: EmphasisMark[] } {
  const pairs: EmphasisPair[] = []
  const openMarks: OpenMark[] = []
  let wordStart = 0
  for (const { 0: token, index: start, groups = {} } of text.matchAll(tokenPattern)) {
    const { blanks, marks, openCode } = groups
    const end = start + token.length
    if (blanks) wordStart = end
    if (marks) {
      const { canOpen, canClose, isInWord } = markRole(marks, text.charAt(start - 1), text.charAt(end))
      const mark = { mark: marks, start, isInWord }
      const closedPairs = canClose ? closeMarks(mark, openMarks, wordStart) : []
      pairs.push(...closedPairs)
      // Within a word, a mark is literal if the same mark is open outside: "*Liebe Kolleg*innen*".
      const isLiteral = isInWord && openMarks.some((other) => other.mark === marks && !other.isInWord)
      if (canOpen && closedPairs.length === 0 && !isLiteral) openMarks.push(mark)
      if (openMarks.length > maxOpenMarks) openMarks.shift()
    }
    if (openCode && isStreaming) {
      openMarks.push({ mark: openCode, start, isInWord: false })
      break
    }
  }
  // Open marks within a word are probably literal.
  return { pairs, openMarks: openMarks.filter(({ isInWord }) => !isInWord) }
}

/** Letters of scripts in which short words such as "and" aren't attached to the next word, as they are in Arabic. */
const spacedScriptLetter = /[\p{sc=Latn}\p{sc=Grek}\p{sc=Cyrl}\p{N}]/u

// The characters before and after a mark that can't open emphasis, such as a footnote's asterisk: "9 €*.", "4*/5*"
const footnoteContext = new RegExp(
  `.[,)]$|^(?:${spacedScriptLetter.source}|[)%\\p{Sc}])[^\\p{L}\\p{N}]$`,
  'u',
)

// Characters around tildes that draw out a word: "네~~! 좋아요~~^^". Most emoji appear as half a surrogate pair (\p{Cs}).
const drawnOutContext = /[^\s*_][,.:;!?)^…，。！？\p{Cs}\p{Extended_Pictographic}]$/u

/**
 * Decides whether marks between these two characters can open or close emphasis. An empty `after` is the end of the
 * text, where anything may still follow.
 */
function markRole(marks: string, before: string, after: string) {
  const literalContext = marks === '~~' ? drawnOutContext : footnoteContext
  const isFootnoteOrDrawl = marks !== '**' && literalContext.test(before + after)
  // "f(*a, *b)", "@_ana, @_ben"
  const isName = (before === '(' || marks[0] === '_') && spacedScriptLetter.test(after)
  const isInWord = (before === ')' || spacedScriptLetter.test(before)) && spacedScriptLetter.test(after)
  return {
    canOpen: !/\s/.test(after) && !isFootnoteOrDrawl,
    canClose: /\S/.test(before) && !isName,
    // Double marks within a word are nearly always emphasis, except in powers such as "a**2".
    isInWord: isInWord && (marks === '*' || /\p{N}/u.test(before + after)),
  }
}

/** Closes the nearest matching open mark, if any, and discards those that were opened after it. */
function closeMarks(closing: OpenMark, openMarks: OpenMark[], wordStart: number): EmphasisPair[] {
  const index = openMarks.findLastIndex((opening) => isMatchingPair(opening, closing, wordStart))
  const opening = openMarks[index]
  if (!opening) return []
  // Reads "***a***" as "**a**" within "*…*".
  const mark = closing.mark.slice(0, Math.min(opening.mark.length, 2))
  const outer = opening.mark.slice(mark.length)
  const remaining = closing.mark.slice(mark.length)
  openMarks.length = index
  if (outer) openMarks.push({ ...opening, mark: outer })
  const pair = { mark, start: opening.start + outer.length, end: closing.start }
  if (!remaining) return [pair]
  const remainingClosing = { ...closing, mark: remaining, start: closing.start + mark.length }
  return [pair, ...closeMarks(remainingClosing, openMarks, wordStart)]
}

/** One of the marks must be at the edge of a word. A single mark within a word only matches one in the same word. */
function isMatchingPair(opening: OpenMark, closing: OpenMark, wordStart: number): boolean {
  const isSameCharacter = opening.mark[0] === closing.mark[0]
  const areBothInWord = opening.isInWord && closing.isInWord
  if (!isSameCharacter || areBothInWord) return false
  // "***" is "*" and "**".
  const hasTriple = opening.mark.length === 3 || closing.mark.length === 3
  if (opening.mark !== closing.mark && !hasTriple) return false
  const isInSameWord = opening.start >= wordStart
  const isEitherInWord = opening.isInWord || closing.isInWord
  return closing.mark.length > 1 || isInSameWord || !isEitherInWord
}
