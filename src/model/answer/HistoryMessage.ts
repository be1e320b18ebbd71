import { anything, type Decoded, integer, listOf, recordOf, required, text } from '../../core/json/Codec'

/** A stored step of the assistant's work on a task. */
export const HistoryMessage = recordOf({
  id: required(text),
  idx: required(integer),
  ref_id: text,
  /** Usually JSON, with a structure that depends on `type`. */
  message: required(text),
  /** "llm" for the assistant. */
  sender: required(text),
  type: required(text),
  reasoning: text,
  docs: listOf(anything),
  appendix: text,
  youtube_videos: anything,
  audio_list: listOf(anything),
})
export type HistoryMessage = Decoded<typeof HistoryMessage>
