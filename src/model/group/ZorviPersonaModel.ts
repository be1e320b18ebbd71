import { coercedText, type Decoded, listOf, named, recordOf, strictly } from '../../core/json/Codec'

/** A value for each side of the assistant's character; an empty text is as good as none. */
const PersonaTraits = recordOf({
  MBTI: coercedText,
  Zodiac: coercedText,
  Gender: coercedText,
  Tone: coercedText,
})
export type PersonaTraits = Decoded<typeof PersonaTraits>

const PersonaOption = recordOf({ name: coercedText, key: coercedText })
export type PersonaOption = Decoded<typeof PersonaOption>

/** The assistant's character in one group, and what there is to choose from. */
export const ZorviPersonaModel = strictly(
  recordOf({
    /** As names to show. */
    data: PersonaTraits,
    /** As the keys of the options; icons go by them. */
    dataKey: named('data_key', PersonaTraits),
    mbtiOptions: named('MBTI', listOf(PersonaOption)),
    zodiacOptions: named('Zodiac', listOf(PersonaOption)),
    genderOptions: named('Gender', listOf(PersonaOption)),
    toneOptions: named('Tone', listOf(PersonaOption)),
  }),
)
export type ZorviPersonaModel = Decoded<typeof ZorviPersonaModel>
