import { anything, type Decoded, integer, listOf, recordOf, required, text } from '../../core/json/Codec'

/** What the back end keeps of a step of the assistant's work. */
export const HistoryMessage = recordOf({
  id: required(text),
  idx: required(integer),
  ref_id: text,
  /** Mostly JSON; its form depends on the type. */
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
