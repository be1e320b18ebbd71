import { findUrls } from '../../../core/format/findUrls'
import { unspacedScriptLetter } from '../../../core/format/unspacedScriptLetter'
import type { MessageAtModel } from '../../../model/message/MessageAtModel'

/** Where somebody is mentioned in a text: from the "@" to behind the blank that follows the name. */
export interface MentionPosition {
  start: number
  end: number
  /** By the name as it is written there. */
  mention: MessageAtModel
}

/** Whom the names in a text may mean. */
export interface MentionCandidates {
  /** From a list, at their "@": they are meant wherever that stands. */
  picked: readonly MessageAtModel[]
  users: readonly MessageAtModel[]
}

/** A name that goes on is another word; a keyboard may have put a full stop in place of the blank. */
const wordCharacter = /[\p{L}\p{M}\p{N}_]/uy

/** As in "me@ben.example", or in the package "@ben/tools", where nobody called Ben is meant. */
const emailOrPackage = /(?<=[\w.+-])@[^\s@]+\.[\p{L}\p{N}]|@[a-z\d._-]+\/[a-z\d]/uy

/** As before the "@" in "medium.com/@ben", but not in "w/@Ben". */
const endsInUrl = /\.\p{L}{2}\S*\/$/u

/** Neither capitals nor wide letters make another name. */
const { compare } = new Intl.Collator('en', { sensitivity: 'accent' })

/**
 * In the order of the text. Where one name begins with another, the longer one counts, and where they differ only in
 * their capitals, the exact one; of people with the same name each is meant once, in the order given.
 */
export function findAllMentionPositions(
  text: string,
  { picked, users }: MentionCandidates,
): MentionPosition[] {
  const positions: MentionPosition[] = []
  const isMeant = ({ id }: MessageAtModel) => positions.some(({ mention }) => mention.id === id)
  const everybody = [...picked, ...users]
  const addresses = [...findUrls(text)]
  let end = 0
  for (const { index: start } of text.matchAll(/[@＠]/g)) {
    if (start < end) continue
    emailOrPackage.lastIndex = start
    const isInAddress =
      emailOrPackage.test(text) ||
      endsInUrl.test(text.slice(Math.max(end, start - 60), start)) ||
      addresses.some(({ start: from, text }) => from < start && start < from + text.length)
    const mentionable = isInAddress ? everybody.slice(0, picked.length) : everybody
    const named = mentionable.filter(({ name }) => isNameAt(start + 1, name, text))
    const length = Math.max(...named.map(({ name }) => name.length))
    const name = text.slice(start + 1, start + 1 + length)
    const namesakes = named.filter((person) => person.name.length === length)
    const exact = namesakes.filter((person) => person.name === name)
    const meant = exact.length > 0 ? exact : namesakes
    const person = meant.find((person) => !isMeant(person)) ?? meant[0]
    if (!person) continue
    end = start + 1 + length
    if (/[ \u3000]/.test(text.charAt(end))) end++
    positions.push({ start, end, mention: { id: person.id, name } })
  }
  return positions
}

function isNameAt(place: number, name: string, text: string): boolean {
  const written = text.slice(place, place + name.length)
  if (compare(written, name) !== 0) return false
  wordCharacter.lastIndex = place + name.length
  const next = wordCharacter.exec(text)?.[0]
  return next === undefined || unspacedScriptLetter.test(next) || unspacedScriptLetter.test(name.slice(-1))
}
