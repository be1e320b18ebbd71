import type { MessageAtModel } from '../../../model/message/MessageAtModel'

/** Where somebody is mentioned in a text: from the "@" to behind the blank that follows the name. */
export interface MentionPosition {
  start: number
  end: number
  name: string
}

/** A name that goes on is another word; a keyboard may have put a full stop in place of the blank. */
const goesOn = /[\p{L}\p{M}\p{N}_]/uy

/** In the order of the text. Where one name begins with another, the longer one counts. */
export function findAllMentionPositions(
  text: string,
  mentions: readonly MessageAtModel[],
): MentionPosition[] {
  if (mentions.length === 0) return []
  const names = [...new Set(mentions.map(({ name }) => name))].sort((a, b) => b.length - a.length)
  const positions: MentionPosition[] = []
  for (let start = text.indexOf('@'); start >= 0; ) {
    const name = names.find((name) => standsAt(start + 1, name, text))
    let end = start + 1
    if (name !== undefined) {
      end += name.length
      if (text[end] === ' ') end++
      positions.push({ start, end, name })
    }
    start = text.indexOf('@', end)
  }
  return positions
}

function standsAt(place: number, name: string, text: string): boolean {
  goesOn.lastIndex = place + name.length
  return text.startsWith(name, place) && !goesOn.test(text)
}

/** Those of the mentions whose names still stand in the text. */
export function standingMentions(text: string, mentions: readonly MessageAtModel[]): MessageAtModel[] {
  const names = findAllMentionPositions(text, mentions).map(({ name }) => name)
  return mentions.filter(({ name }) => {
    const place = names.indexOf(name)
    if (place >= 0) names.splice(place, 1)
    return place >= 0
  })
}
