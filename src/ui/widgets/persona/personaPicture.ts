import type { PictureName } from '../../pictures/PictureName'

export type PersonaIconType = 'zodiac' | 'mbti' | 'gender'

const zodiac = {
  Aries: ['aries', '3.21-4.19'],
  Taurus: ['taurus', '4.20-5.20'],
  Gemini: ['gemini', '5.21-6.21'],
  Cancer: ['cancer', '6.22-7.22'],
  Leo: ['leo', '7.23-8.22'],
  Virgo: ['virgo', '8.23-9.22'],
  Libra: ['libra', '9.23-10.23'],
  Scorpio: ['scorpio', '10.24-11.22'],
  Sagittarius: ['sagittarius', '11.23-12.21'],
  Capricorn: ['capricorn', '12.22-1.19'],
  Aquarius: ['aquarius', '1.20-2.18'],
  Pisces: ['pisces', '2.19-3.20'],
} as const satisfies Record<string, [PictureName, string]>

// biome-ignore format: one line for each temperament
const mbti: PictureName[] = [
  'intj', 'intp', 'entj', 'entp',
  'infj', 'infp', 'enfj', 'enfp',
  'istj', 'isfj', 'estj', 'esfj',
  'istp', 'isfp', 'estp', 'esfp',
]
const genders: PictureName[] = ['male', 'female', 'secret']

/** Undefined for a value that has no sign. Zodiac signs are known only by their English names, as the back end has them. */
export function personaPicture(type: PersonaIconType, value = ''): PictureName | undefined {
  if (type === 'zodiac') return signNamed(value)?.[0]
  return (type === 'mbti' ? mbti : genders).find((name) => name === value.toLowerCase())
}

/** From when to when a sign reigns, as month.day; empty for no sign. */
export const getZodiacDateRange = (sign = ''): string => signNamed(sign)?.[1] ?? ''

const signNamed = (name: string) =>
  Object.hasOwn(zodiac, name) ? zodiac[name as keyof typeof zodiac] : undefined
