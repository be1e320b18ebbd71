import type { MessageAtModel } from '../../../model/message/MessageAtModel'

/** Where somebody is mentioned in a text: from the "@" to behind the blank that follows the name. */
export interface MentionPosition {
  start: number
  end: number
  /** By the name as it is written there. */
  mention: MessageAtModel
}

/** A name that goes on is another word; a keyboard may have put a full stop in place of the blank. */
const goesOn = /[\p{L}\p{M}\p{N}_]/uy

/** Written without blanks, or with endings that are no part of the name. */
export const joins = /[\p{sc=Han}\p{sc=Hira}\p{sc=Kana}\p{sc=Hang}\p{sc=Thai}ー]/u

/** As in "me@ben.example", where nobody called Ben is meant. */
const address = /(?<=[\w.+-])@[^\s@]+\.[\p{L}\p{N}]/uy

/** Neither capitals nor wide letters make another name. */
const { compare } = new Intl.Collator('en', { sensitivity: 'accent' })

/**
 * In the order of the text. Where one name begins with another, the longer one counts; of people with the same name
 * each is meant once, in the order given.
 */
export function findAllMentionPositions(text: string, people: readonly MessageAtModel[]): MentionPosition[] {
  const positions: MentionPosition[] = []
  const isMeant = ({ id }: MessageAtModel) => positions.some(({ mention }) => mention.id === id)
  let end = 0
  for (const { index: start } of text.matchAll(/[@＠]/g)) {
    address.lastIndex = start
    if (start < end || address.test(text)) continue
    const named = people.filter(({ name }) => standsAt(start + 1, name, text))
    const length = Math.max(...named.map(({ name }) => name.length))
    const namesakes = named.filter(({ name }) => name.length === length)
    const person = namesakes.find((person) => !isMeant(person)) ?? namesakes[0]
    if (!person) continue
    end = start + 1 + length
    const mention = { id: person.id, name: text.slice(start + 1, end) }
    if (/[ \u3000]/.test(text.charAt(end))) end++
    positions.push({ start, end, mention })
  }
  return positions
}

function standsAt(place: number, name: string, text: string): boolean {
  const written = text.slice(place, place + name.length)
  if (compare(written, name) !== 0) return false
  goesOn.lastIndex = place + name.length
  const next = goesOn.exec(text)?.[0]
  return next === undefined || joins.test(next) || joins.test(name.slice(-1))
}
