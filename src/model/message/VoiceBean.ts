import { type Decoded, integer, number, recordOf, text } from '../../core/json/Codec'

/** Voice recording of a game message. */
export const VoiceBean = recordOf({
  uri: text,
  /** In seconds. */
  duration: number,
  sample_rate: integer,
  bitrate: integer,
  format: text,
  trace_id: text,
  request_id: text,
})
export type VoiceBean = Decoded<typeof VoiceBean>
