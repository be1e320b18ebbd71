import { coercedText, type Decoded, integer, object, recordOf, text } from '../../core/json/Codec'

/** A notice that each device shows in its own language. */
export const GroupTranslationModel = recordOf({
  key: text,
  /** Type of the task that exceeded its limit. */
  mode: integer,
  limit_type: text,
  time: text,
  upgrade_link: text,
  variables: object,
  estimated_credits: coercedText,
})
export type GroupTranslationModel = Decoded<typeof GroupTranslationModel>
