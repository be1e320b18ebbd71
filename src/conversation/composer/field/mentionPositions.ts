import { findUrls } from '../../../core/format/findUrls'
import { unspacedScriptLetter } from '../../../core/format/unspacedScriptLetter'
import type { MessageAtModel } from '../../../model/message/MessageAtModel'

/** Position of a mention in a text, from the "@" to the end of the space after the name. */
export interface MentionPosition {
  start: number
  end: number
  /** With the name as written in the text. */
  mention: MessageAtModel
}

/** The users that names in a text can refer to. */
export interface MentionCandidates {
  /** Picked from the list. They are recognized anywhere, even in text that looks like a URL. */
  picked: readonly MessageAtModel[]
  users: readonly MessageAtModel[]
}

/**
 * A letter or digit after a name makes it a different word. Other characters may follow: keyboards replace the space
 * with a period.
 */
const wordCharacter = /[\p{L}\p{M}\p{N}_]/uy

/** Matches "me@ben.example" and the package name "@ben/tools", which don't mention a user called Ben. */
const emailOrPackage = /(?<=[\w.+-])@[^\s@]+\.[\p{L}\p{N}]|@[a-z\d._-]+\/[a-z\d]/uy

/** Matches the text before the "@" in "medium.com/@ben", but not in "w/@Ben". */
const endsInUrl = /\.\p{L}{2}\S*\/$/u
/** How much text before the "@" is searched for a URL. Searching all of it would be slow in long texts. */
const maxUrlLength = 60

/** Ignores case and full-width letters. */
const { compare } = new Intl.Collator('en', { sensitivity: 'accent' })

/**
 * Finds all mentions in the order of the text. The longest matching name wins, then the one with the same case. If
 * several users have the same name, each occurrence mentions the next of them.
 */
export function findAllMentionPositions(
  text: string,
  { picked, users }: MentionCandidates,
): MentionPosition[] {
  const positions: MentionPosition[] = []
  const isMentioned = ({ id }: MessageAtModel) => positions.some(({ mention }) => mention.id === id)
  const allUsers = [...picked, ...users]
  const urls = [...findUrls(text)]
  let end = 0
  for (const { index: start } of text.matchAll(/[@＠]/g)) {
    if (start < end) continue
    emailOrPackage.lastIndex = start
    const isInUrlOrEmail =
      emailOrPackage.test(text) ||
      endsInUrl.test(text.slice(Math.max(end, start - maxUrlLength), start)) ||
      urls.some(({ start: urlStart, text: url }) => urlStart < start && start < urlStart + url.length)
    const candidates = isInUrlOrEmail ? picked : allUsers
    const matching = candidates.filter(({ name }) => isNameAt(start + 1, name, text))
    const length = Math.max(...matching.map(({ name }) => name.length))
    const name = text.slice(start + 1, start + 1 + length)
    const longest = matching.filter((user) => user.name.length === length)
    const sameCase = longest.filter((user) => user.name === name)
    const bestMatches = sameCase.length > 0 ? sameCase : longest
    const user = bestMatches.find((user) => !isMentioned(user)) ?? bestMatches[0]
    if (!user) continue
    end = start + 1 + length
    if (/[ \u3000]/.test(text.charAt(end))) end++
    positions.push({ start, end, mention: { ...user, name } })
  }
  return positions
}

function isNameAt(start: number, name: string, text: string): boolean {
  const textAtStart = text.slice(start, start + name.length)
  if (compare(textAtStart, name) !== 0) return false
  wordCharacter.lastIndex = start + name.length
  const next = wordCharacter.exec(text)?.[0]
  return next === undefined || unspacedScriptLetter.test(next) || unspacedScriptLetter.test(name.slice(-1))
}
