import { joins } from './joins'

/** What marks of Markdown, such as "**", may do where they stand. */
export interface MarkRole {
  begins: boolean
  ends: boolean
  /** They stand within a word or a sum, as in "amig*s" or "a**2", where they mostly mean themselves. */
  isInWord: boolean
}

/** Figures, and letters of scripts in which nothing is joined to a word, as "and" is in Arabic. */
const letters = '\\p{sc=Latn}\\p{sc=Grek}\\p{sc=Cyrl}\\p{N}'
const wordEnd = new RegExp(`[${letters})\\]%\\p{Sc}]`, 'u')
const wordStart = new RegExp(`^-?[${letters}]`, 'u')
const openBracket = /\p{Ps}/u

/** "2*3", "*.*", "^_^" */
const noMark = /\p{N}\*-?\p{N}|\*\.\*|[\p{S}-]_[\p{S}-]/u

/** It shows in the sign right before them, and in the two right behind them. */
export function markRole(marks: string, before: string, after: string): MarkRole {
  // Whatever may follow
  if (!after) return { begins: true, ends: /\S/.test(before), isInWord: false }
  if (noMark.test(before + marks + after)) return { begins: false, ends: false, isInWord: false }

  // Nothing begins before a blank. Nothing ends behind one, nor behind a bracket, as in "f(*a, *b)".
  const begins = /^\S/.test(after)
  const ends = /\S/.test(before) && (!openBracket.test(before) || joins.test(after.charAt(0)))
  const isInWord = wordEnd.test(before) && wordStart.test(after)

  // "snake_case"
  if (marks.startsWith('_')) {
    const isBehindWord = /[\p{L}\p{N}]/u.test(before)
    return { begins: begins && !isBehindWord, ends: ends && !/^[\p{L}\p{N}]/u.test(after), isInWord: false }
  }
  // Two together are hardly ever anything else, but for powers.
  if (marks !== '*') return { begins, ends, isInWord: isInWord && /\p{N}/u.test(before + after) }
  // "*.log"
  if (/^\.\w/.test(after)) return { begins, ends: false, isInWord: true }
  // "Price*, tax*", "SELECT *, a.*"
  const isNote = wordEnd.test(before) ? !/^\p{L}/u.test(after) : /^[,;)]/.test(after)
  return { begins: begins && !isNote, ends, isInWord }
}
