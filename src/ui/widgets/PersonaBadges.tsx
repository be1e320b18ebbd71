import styles from './PersonaBadges.module.css'
import { PersonaIconUtils } from './PersonaIconUtils'

interface Props {
  mbti?: string | undefined
  gender?: string | undefined
  zodiac?: string | undefined
}

/** Icons for the assistant's traits, shown next to its name. Empty traits are left out. */
export function PersonaBadges({ mbti, gender, zodiac }: Props) {
  if (!mbti && !gender && !zodiac) return null
  return (
    <span className={styles.pill}>
      {mbti && PersonaIconUtils.getIcon('mbti', mbti, 16)}
      {gender && PersonaIconUtils.getIcon('gender', gender, 16)}
      {zodiac && PersonaIconUtils.getIcon('zodiac', zodiac, 16)}
    </span>
  )
}
