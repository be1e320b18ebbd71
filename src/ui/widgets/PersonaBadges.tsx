import styles from './PersonaBadges.module.css'
import { PersonaIconUtils } from './PersonaIconUtils'

interface Props {
  /** The chosen options; an empty one counts as none. */
  mbti?: string | undefined
  gender?: string | undefined
  zodiac?: string | undefined
}

/** The assistant's traits beside its name; takes no room when it has none. */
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
