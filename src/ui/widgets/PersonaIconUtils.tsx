/*
 * Turns a persona's trait value into an icon or, for zodiac signs, a date range. `getIcon` asks
 * `getIconPath` for a name and draws an `SvgIcon`, or `Placeholder` if there is none. Signs are
 * looked up in a table, while the other traits use their lowercased value as the icon's name.
 */
import type { ReactNode } from 'react'
import { scaledLength } from '../look/scaledLength'
import type { SvgName } from '../pictures/SvgName'
import styles from './PersonaIconUtils.module.css'
import { SvgIcon } from './SvgIcon'

export type PersonaIconType = 'zodiac' | 'mbti' | 'gender'

const zodiacSigns: Record<string, { icon: SvgName; dates: string }> = {
  Aries: { icon: 'aries', dates: '3.21-4.19' },
  Taurus: { icon: 'taurus', dates: '4.20-5.20' },
  Gemini: { icon: 'gemini', dates: '5.21-6.21' },
  Cancer: { icon: 'cancer', dates: '6.22-7.22' },
  Leo: { icon: 'leo', dates: '7.23-8.22' },
  Virgo: { icon: 'virgo', dates: '8.23-9.22' },
  Libra: { icon: 'libra', dates: '9.23-10.23' },
  Scorpio: { icon: 'scorpio', dates: '10.24-11.22' },
  Sagittarius: { icon: 'sagittarius', dates: '11.23-12.21' },
  Capricorn: { icon: 'capricorn', dates: '12.22-1.19' },
  Aquarius: { icon: 'aquarius', dates: '1.20-2.18' },
  Pisces: { icon: 'pisces', dates: '2.19-3.20' },
}
const genders = ['male', 'female', 'secret']
/**
 * One letter from each of four pairs, so 16 types match: "intj" does, "intx" doesn't.
 */
const mbtiPattern = /^[ei][ns][ft][jp]$/

export const PersonaIconUtils = {
  getIconPath(type: PersonaIconType, value: string | undefined): SvgName | undefined {
    if (!value) return undefined
    // Keys are case-sensitive. `hasOwn` keeps inherited names such as "constructor" from passing
    // as signs.
    if (type === 'zodiac') return Object.hasOwn(zodiacSigns, value) ? zodiacSigns[value]!.icon : undefined
    const name = value.toLowerCase()
    const hasIcon = type === 'mbti' ? mbtiPattern.test(name) : genders.includes(name)
    // The cast skips the compiler's check, so each value accepted above needs a picture of the
    // same name.
    return hasIcon ? (name as SvgName) : undefined
  },

  /** Falls back to a gray placeholder for the trait. */
  getIcon(type: PersonaIconType, value: string | undefined, size: number, color?: string): ReactNode {
    const name = PersonaIconUtils.getIconPath(type, value)
    if (name) return <SvgIcon key={type} name={name} size={size} color={color} />
    return <Placeholder key={type} type={type} size={size} />
  },

  // The tint reaches only a real icon. The placeholder takes no color.
  getGenderIcon: (value: string | undefined, size: number): ReactNode =>
    PersonaIconUtils.getIcon('gender', value, size, '#a29dff'),

  // "Leo" gives "7.23-8.22". Missing or unknown signs give an empty string.
  getZodiacDateRange: (value: string | undefined): string =>
    value && Object.hasOwn(zodiacSigns, value) ? zodiacSigns[value]!.dates : '',
}

const placeholderPaths = {
  zodiac: 'm12 4 2.4 5.2 5.6.6-4.2 3.8 1.2 5.6-5-2.9-5 2.9 1.2-5.6L4 9.8l5.6-.6z',
  mbti: 'M9 20v-3H7.5A1.5 1.5 0 0 1 6 15.5V13l-2-1 2-3a6.5 6.5 0 1 1 10 6v5',
  gender: 'M12 12a4 4 0 1 0 0-8 4 4 0 0 0 0 8zM5 20c0-3.5 3-5 7-5s7 1.5 7 5',
}

function Placeholder({ type, size }: { type: PersonaIconType; size: number }) {
  return (
    <span className={styles.placeholder} style={{ width: scaledLength(size), height: scaledLength(size) }}>
      <svg viewBox="0 0 24 24" aria-hidden>
        <path d={placeholderPaths[type]} />
      </svg>
    </span>
  )
}
