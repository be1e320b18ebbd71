/*
 * Shows the values of one persona trait and stores the one that is tapped. The options come from
 * the group's persona, which is loaded first if the group has none yet. A tap goes through
 * setPersona, which updates the group, and the page closes on success. Traits with an icon set get
 * a heading and a grid of tiles, the others a plain list.
 */
import { observer } from 'mobx-react-lite'
import { navigator } from '../../core/navigator/Navigator'
import { locator } from '../../core/ServiceLocator'
import { AgoraLogic } from '../../im/AgoraLogic'
import { S } from '../../l10n/S'
import type { GroupChat } from '../../model/group/GroupChat'
import type { PersonaOption } from '../../model/group/ZorviPersonaModel'
import { AsyncContent } from '../../ui/widgets/AsyncContent'
import { ComAppBar } from '../../ui/widgets/ComAppBar'
import { type PersonaIconType, PersonaIconUtils } from '../../ui/widgets/PersonaIconUtils'
import { SvgIcon } from '../../ui/widgets/SvgIcon'
import { type PersonaTrait, setPersona } from './personaTraits'
import styles from './ZorviPersonSelectListPage.module.css'

interface Props {
  group: GroupChat
  trait: PersonaTrait
}

export const ZorviPersonSelectListPage = observer(function ZorviPersonSelectListPage({
  group,
  trait,
}: Props) {
  const model = group.zorviPersona ?? {}
  // What counts as loaded is group.zorviPersona, not the value this resolves to.
  const load = async () =>
    group.zorviPersona ?? locator.find(AgoraLogic).getZorviGroupPersona(group.imGroupId)
  // Empty until the persona is there, so the code below needs no case for missing options.
  const options = trait.options(model) ?? []
  // The persona's data holds names, not keys, so the match is by name. Without the check for an
  // empty name, an option named '' would look chosen when the stored value is '' too.
  const current = options.find(({ name }) => name && name === model.data?.[trait.type])
  const select = async (option: PersonaOption) => {
    // Taken before the request, so that the page removed later is this one, whatever has been
    // opened on top meanwhile.
    const page = navigator.top!
    // Tapping the chosen option just closes the page, without a request. After a failed one the
    // page stays, for another try.
    if (option === current || (await setPersona(group, trait, option))) navigator.remove(page)
  }
  const choices = options.map((option) => ({
    option,
    isChosen: option === current,
    onTap: () => void select(option),
  }))
  return (
    <div className={styles.page}>
      <ComAppBar title={trait.title()} />
      <div className={styles.options}>
        <AsyncContent isLoaded={group.zorviPersona !== undefined} load={load}>
          {trait.icon ? (
            <>
              <Heading icon={trait.icon} />
              <div className={`${styles.grid} ${styles[trait.icon]}`}>
                {choices.map((choice) => (
                  <OptionTile key={choice.option.key} icon={trait.icon!} {...choice} />
                ))}
              </div>
            </>
          ) : (
            <div className={styles.list}>
              {choices.map(({ option, isChosen, onTap }) => (
                <button key={option.key} type="button" aria-pressed={isChosen} onClick={onTap}>
                  {option.name}
                  {isChosen && <SvgIcon name="choose" size={20} />}
                </button>
              ))}
            </div>
          )}
        </AsyncContent>
      </div>
    </div>
  )
})

const Heading = observer(function Heading({ icon }: { icon: PersonaIconType }) {
  // The record must have an entry for each PersonaIconType, or the lookup doesn't compile.
  const [title, subtitle] = {
    mbti: [S.current.pleaseSelectMbti, S.current.clickTheIconBelowToSelect],
    zodiac: [S.current.pleaseSelectAZodiacSign, S.current.clickTheIconBelowToSelectYourZodiacSign],
    gender: [S.current.pleaseSelectGender, S.current.clickTheIconBelowToSelect],
  }[icon]
  return (
    <header className={styles.heading}>
      <h2>{title}</h2>
      <p>{subtitle}</p>
    </header>
  )
})

interface OptionTileProps {
  icon: PersonaIconType
  option: PersonaOption
  isChosen: boolean
  onTap: () => void
}

function OptionTile({ icon, option: { key, name }, isChosen, onTap }: OptionTileProps) {
  const size = icon === 'gender' ? 48 : 56
  // False for the other icon sets, which leaves out the line with dates below.
  const dates = icon === 'zodiac' && PersonaIconUtils.getZodiacDateRange(key)
  return (
    <button type="button" className={styles.tile} aria-pressed={isChosen} onClick={onTap}>
      {icon === 'gender'
        ? PersonaIconUtils.getGenderIcon(key, size)
        : PersonaIconUtils.getIcon(icon, key, size)}
      <b>{icon === 'zodiac' ? key : name}</b>
      {dates && <small>{dates}</small>}
    </button>
  )
}
