import { coercedText, type Decoded, integer, object, recordOf, text } from '../../core/json/Codec'

/** A notice that each phone words in its own language. */
export const GroupTranslationModel = recordOf({
  key: text,
  /** The kind of task that has reached its limit. */
  mode: integer,
  limit_type: text,
  time: text,
  upgrade_link: text,
  variables: object,
  estimated_credits: coercedText,
})
export type GroupTranslationModel = Decoded<typeof GroupTranslationModel>
