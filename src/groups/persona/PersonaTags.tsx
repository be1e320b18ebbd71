import { observer } from 'mobx-react-lite'
import { S } from '../../l10n/S'
import type { GroupChat } from '../../model/group/GroupChat'
import { PersonaIconUtils } from '../../ui/widgets/PersonaIconUtils'
import { personaSelectPage } from '../pages'
import styles from './PersonaTags.module.css'
import { type PersonaTrait, personaTraits } from './personaTraits'

interface Props {
  group: GroupChat
  /** Signs go by their English names, as on the page where they are chosen. */
  showEnglishZodiac?: boolean
}

/** The assistant's character in a group; each side of it can be changed. */
export const PersonaTags = observer(function PersonaTags({ group, showEnglishZodiac = false }: Props) {
  const { data = {}, dataKey = {} } = group.zorviPersona ?? {}
  const none = group.zorviPersona ? '-' : '…'
  return (
    <div className={styles.tags}>
      {personaTraits.map((trait) => {
        const name = (showEnglishZodiac && trait.icon === 'zodiac' ? dataKey : data)[trait.type] || ''
        return (
          <button
            key={trait.type}
            type="button"
            className={styles.tag}
            onClick={() => void personaSelectPage.open({ group, trait })}
          >
            <small>{allowLineBreaks((trait.icon && name) || trait.title())}</small>
            <span>{getPersonaIcon(trait, dataKey[trait.type], 22) ?? (name || none)}</span>
          </button>
        )
      })}
    </div>
  )
})

/** Between words it may go on below, also where a language writes them in one: the other tiles keep their room. */
function allowLineBreaks(text: string): string {
  const words = new Intl.Segmenter(S.language, { granularity: 'word' }).segment(text)
  return Array.from(words, ({ segment }) => segment).join('\u200b')
}

/** A value without a sign is told by its name. */
export function getPersonaIcon({ icon }: PersonaTrait, key: string | undefined, size: number) {
  if (!icon || !key) return undefined
  return icon === 'gender'
    ? PersonaIconUtils.getGenderIcon(key, size)
    : PersonaIconUtils.getIcon(icon, key, size)
}
