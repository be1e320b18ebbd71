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
 * If an edit deletes a part of a picked mention, returns the old text with exactly that mention removed. Returns
 * undefined if the edit can stay as it is: names typed by hand are deleted letter by letter, and replaced or completely
 * deleted text isn't corrected.
 */
export function correctMentionDeletion(
  old: string,
  edited: TextEdit,
  candidates: MentionCandidates,
): CorrectedEdit | undefined {
  const start = edited.caret
  const end = start + old.length - edited.text.length
  const isPlainDeletion = end > start && old.slice(0, start) + old.slice(end) === edited.text
  if (edited.text === '' || !isPlainDeletion) return undefined

  const affected = findAllMentionPositions(old, candidates).find(
    (position) =>
      position.start < end &&
      position.end > start &&
      candidates.picked.some(({ id }) => id === position.mention.id),
  )
  if (!affected) return undefined
  return {
    text: old.slice(0, affected.start) + old.slice(affected.end),
    caret: affected.start,
    deletedMention: affected.mention,
  }
}
