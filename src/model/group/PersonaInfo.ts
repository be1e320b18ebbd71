import { type Codec, type Decoded, flag, integer, recordOf, strictly, text } from '../../core/json/Codec'

/** Uses the fallback for missing and invalid values alike, even within `strictly`. */
const withFallback = <T>(fallback: T, codec: Codec<T>): Codec<T> & { isRequired: true } => ({
  read: (value) => codec.read(value) ?? fallback,
  isRequired: true,
  findError: () => undefined,
})

/** The persona that the assistant speaks as in a persona group. */
export const PersonaInfo = strictly(
  recordOf({
    persona_id: text,
    persona_name: text,
    persona_avatar: text,
    sex: text as Codec<'Male' | 'Female' | (string & {})>,
    background_image: text,
    language: text,
    is_locked: withFallback(false, flag),
    plan_level: withFallback(0, integer),
    persona_price: withFallback(0, integer),
  }),
)
export type PersonaInfo = Decoded<typeof PersonaInfo>
