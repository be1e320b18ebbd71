import type { MessageAtModel } from '../../../model/message/MessageAtModel'
import { findAllMentionPositions } from './mentionPositions'

interface Edited {
  text: string
  caret: number
}

interface Corrected extends Edited {
  mentions: readonly MessageAtModel[]
}

/**
 * A mention goes as a whole, and alone: a deletion that touches one removes it and leaves the rest of the old text.
 * Undefined when the edit may stand, as all do that put something in place of what they remove.
 */
export function wholeMentionDeleted(
  old: string,
  edited: Edited,
  mentions: readonly MessageAtModel[],
): Corrected | undefined {
  const start = edited.caret
  const end = start + old.length - edited.text.length
  if (end <= start || old.slice(0, start) + old.slice(end) !== edited.text) return undefined

  const touched = findAllMentionPositions(old, mentions).find(
    (position) => position.start < end && position.end > start,
  )
  if (!touched) return undefined
  const gone = mentions.findIndex(({ name }) => name === touched.name)
  return {
    text: old.slice(0, touched.start) + old.slice(touched.end),
    caret: touched.start,
    mentions: mentions.toSpliced(gone, 1),
  }
}
