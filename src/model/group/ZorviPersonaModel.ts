import { JsonFields } from '../../core/json/JsonFields'

/** A value for each side of the assistant's character; an empty text is as good as none. */
export interface PersonaTraits {
  MBTI?: string
  Zodiac?: string
  Gender?: string
  Tone?: string
}

export interface PersonaOption {
  name?: string
  key?: string
}

/** The assistant's character in one group, and what there is to choose from. */
export interface ZorviPersonaModel {
  /** As names to show. */
  data?: PersonaTraits
  /** As the keys of the options; icons go by them. */
  dataKey?: PersonaTraits
  mbtiOptions?: PersonaOption[]
  zodiacOptions?: PersonaOption[]
  genderOptions?: PersonaOption[]
  toneOptions?: PersonaOption[]
}

export const ZorviPersonaModel = {
  fromJson(json: unknown): ZorviPersonaModel {
    const fields = new JsonFields(json)
    const options = (key: string) => fields.list(key)?.map(readOption)
    return {
      data: readTraits(fields.object('data')),
      dataKey: readTraits(fields.object('data_key')),
      mbtiOptions: options('MBTI'),
      zodiacOptions: options('Zodiac'),
      genderOptions: options('Gender'),
      toneOptions: options('Tone'),
    }
  },
}

function readTraits(json: object | undefined): PersonaTraits | undefined {
  if (!json) return undefined
  const fields = new JsonFields(json)
  return {
    MBTI: fields.anyAsText('MBTI'),
    Zodiac: fields.anyAsText('Zodiac'),
    Gender: fields.anyAsText('Gender'),
    Tone: fields.anyAsText('Tone'),
  }
}

function readOption(json: unknown): PersonaOption {
  const fields = new JsonFields(json)
  return { name: fields.anyAsText('name'), key: fields.anyAsText('key') }
}
