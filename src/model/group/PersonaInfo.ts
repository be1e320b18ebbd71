import { JsonFields } from '../../core/json/JsonFields'

/** Who the assistant speaks as in a persona group. */
export interface PersonaInfo {
  persona_id?: string
  persona_name?: string
  persona_avatar?: string
  sex?: 'Male' | 'Female' | (string & {})
  background_image?: string
  language?: string
  is_locked: boolean
  plan_level: number
  persona_price: number
}

export const PersonaInfo = {
  fromJson(json: unknown): PersonaInfo {
    const fields = new JsonFields(json)
    const { is_locked, plan_level, persona_price } = json as Record<string, unknown>
    return {
      persona_id: fields.text('persona_id'),
      persona_name: fields.text('persona_name'),
      persona_avatar: fields.text('persona_avatar'),
      sex: fields.text('sex'),
      background_image: fields.text('background_image'),
      language: fields.text('language'),
      is_locked: is_locked === true,
      plan_level: wholeNumber(plan_level),
      persona_price: wholeNumber(persona_price),
    }
  },
}

const wholeNumber = (value: unknown) => (Number.isInteger(value) ? (value as number) : 0)
