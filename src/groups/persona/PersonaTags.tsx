import { observer } from 'mobx-react-lite'
import { S } from '../../l10n/S'
import type { GroupChat } from '../../model/group/GroupChat'
import { PersonaIconUtils } from '../../ui/widgets/PersonaIconUtils'
import { personaChoicePage } from '../pages'
import styles from './PersonaTags.module.css'
import { type PersonaSide, personaSides } from './personaSides'

interface Props {
  group: GroupChat
  /** Signs go by their English names, as on the page where they are chosen. */
  isZodiacByKey?: boolean
}

/** The assistant's character in a group; each side of it can be changed. */
export const PersonaTags = observer(function PersonaTags({ group, isZodiacByKey = false }: Props) {
  const { data = {}, dataKey = {} } = group.zorviPersona ?? {}
  const none = group.zorviPersona ? '-' : '…'
  return (
    <div className={styles.tags}>
      {personaSides.map((side) => {
        const name = (isZodiacByKey && side.icon === 'zodiac' ? dataKey : data)[side.type] || ''
        return (
          <button
            key={side.type}
            type="button"
            className={styles.tag}
            onClick={() => void personaChoicePage.open({ group, side })}
          >
            <small>{breakable((side.icon && name) || side.title())}</small>
            <span>{personaSign(side, dataKey[side.type], 22) ?? (name || none)}</span>
          </button>
        )
      })}
    </div>
  )
})

/** Between words it may go on below, also where a language writes them in one: the other tiles keep their room. */
function breakable(text: string): string {
  const words = new Intl.Segmenter(S.language, { granularity: 'word' }).segment(text)
  return Array.from(words, ({ segment }) => segment).join('\u200b')
}

/** A value without a sign is told by its name. */
export function personaSign({ icon }: PersonaSide, key: string | undefined, size: number) {
  if (!icon || !key) return undefined
  return icon === 'gender'
    ? PersonaIconUtils.getGenderIcon(key, size)
    : PersonaIconUtils.getIcon(icon, key, size)
}
