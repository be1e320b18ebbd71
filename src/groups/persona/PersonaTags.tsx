import { observer } from 'mobx-react-lite'
import { S } from '../../l10n/S'
import type { GroupChat } from '../../model/group/GroupChat'
import { PersonaIconUtils } from '../../ui/widgets/PersonaIconUtils'
import { personaTraitPage } from '../pages'
import styles from './PersonaTags.module.css'
import { type PersonaTrait, personaTraits } from './personaTraits'

interface Props {
  group: GroupChat
  /** Shows the English names of zodiac signs, like the page where they are selected. */
  showEnglishZodiac?: boolean
}

/** The traits of the assistant's persona in a group. A tap on one lets the user change it. */
export const PersonaTags = observer(function PersonaTags({ group, showEnglishZodiac = false }: Props) {
  const { data = {}, dataKey = {} } = group.zorviPersona ?? {}
  const placeholder = group.zorviPersona ? '-' : '…'
  return (
    <div className={styles.tags}>
      {personaTraits.map((trait) => {
        const isNameEnglish = showEnglishZodiac && trait.icon === 'zodiac'
        const name = (isNameEnglish ? dataKey : data)[trait.type] || ''
        return (
          <button
            key={trait.type}
            type="button"
            className={styles.tag}
            onClick={() => void personaTraitPage.open({ group, trait })}
          >
            {/* Traits with an icon show the name of their value instead of their own */}
            <small>{allowLineBreaks((trait.icon && name) || trait.title())}</small>
            <span>{getPersonaIcon(trait, dataKey[trait.type], 22) ?? (name || placeholder)}</span>
          </button>
        )
      })}
    </div>
  )
})

/** Allows line breaks between words even in languages without spaces, so that long labels don't squeeze other tags. */
function allowLineBreaks(text: string): string {
  const words = new Intl.Segmenter(S.language, { granularity: 'word' }).segment(text)
  return Array.from(words, ({ segment }) => segment).join('\u200b')
}

/** Undefined for values without an icon, which are shown by name. */
export function getPersonaIcon({ icon }: PersonaTrait, key: string | undefined, size: number) {
  if (!icon || !key) return undefined
  return icon === 'gender'
    ? PersonaIconUtils.getGenderIcon(key, size)
    : PersonaIconUtils.getIcon(icon, key, size)
}
