import type { MessageAtModel } from '../../../model/message/MessageAtModel'
import { findAllMentionPositions, type MentionCandidates } from './mentionPositions'

interface TextEdit {
  text: string
  caret: number
}

interface CorrectedEdit extends TextEdit {
  deletedMention: MessageAtModel
}

/**
 * A picked mention goes as a whole, and alone: a deletion that touches one removes it and leaves the rest of the old
 * text. A name that was typed goes as it came, letter by letter. Undefined when the edit may stand, also one that leaves
 * nothing, or puts something in place of what it removes.
 */
export function deleteWholeMention(
  old: string,
  edited: TextEdit,
  mentionable: MentionCandidates,
): CorrectedEdit | undefined {
  const start = edited.caret
  const end = start + old.length - edited.text.length
  if (edited.text === '' || end <= start || old.slice(0, start) + old.slice(end) !== edited.text)
    return undefined

  const touched = findAllMentionPositions(old, mentionable).find(
    (position) =>
      position.start < end &&
      position.end > start &&
      mentionable.picked.some(({ id }) => id === position.mention.id),
  )
  if (!touched) return undefined
  return {
    text: old.slice(0, touched.start) + old.slice(touched.end),
    caret: touched.start,
    deletedMention: touched.mention,
  }
}
