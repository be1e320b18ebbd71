import { coercedText, type Decoded, listOf, named, recordOf, strictly } from '../../core/json/Codec'

/** The assistant's personality traits. An empty string means that the trait isn't set. */
const PersonaTraits = recordOf({
  MBTI: coercedText,
  Zodiac: coercedText,
  Gender: coercedText,
  Tone: coercedText,
})
export type PersonaTraits = Decoded<typeof PersonaTraits>

const PersonaOption = recordOf({ name: coercedText, key: coercedText })
export type PersonaOption = Decoded<typeof PersonaOption>

/** The assistant's personality in a group, and the options to choose from. */
export const ZorviPersonaModel = strictly(
  recordOf({
    /** Display names of the selected options. */
    data: PersonaTraits,
    /** Keys of the selected options, which determine the icons. */
    dataKey: named('data_key', PersonaTraits),
    mbtiOptions: named('MBTI', listOf(PersonaOption)),
    zodiacOptions: named('Zodiac', listOf(PersonaOption)),
    genderOptions: named('Gender', listOf(PersonaOption)),
    toneOptions: named('Tone', listOf(PersonaOption)),
  }),
)
export type ZorviPersonaModel = Decoded<typeof ZorviPersonaModel>
