/*
 * Lists the persona's traits with their current values, and offers a reset of them all. A row
 * opens the selection page of its trait; nothing is passed back, because both setPersona and
 * resetPersona replace group.zorviPersona and this observer then renders again.
 */
import { observer } from 'mobx-react-lite'
import { S } from '../../l10n/S'
import type { GroupChat } from '../../model/group/GroupChat'
import { ComAppBar } from '../../ui/widgets/ComAppBar'
import { personaTraitPage } from '../pages'
import { SettingCard, SettingRow } from '../settings/SettingRow'
import { getPersonaIcon } from './PersonaTags'
import { personaTraits, resetPersona } from './personaTraits'
import styles from './ZorviPersonaListPage.module.css'

/** All traits of the assistant's persona in a group. */
export const ZorviPersonaListPage = observer(function ZorviPersonaListPage({ group }: { group: GroupChat }) {
  // A persona that isn't loaded yet looks like an empty one: rows without values, and nothing to
  // reset.
  const { data = {}, dataKey = {} } = group.zorviPersona ?? {}
  // An empty name counts as unset, like a missing one. After a reset, data is {} and the button
  // turns itself off.
  const isEmpty = personaTraits.every(({ type }) => !data[type])
  const reset = (
    <button
      type="button"
      className={styles.reset}
      disabled={isEmpty}
      onClick={() => void resetPersona(group)}
    >
      {S.current.reset}
    </button>
  )
  return (
    <div className={styles.page}>
      <ComAppBar title={S.current.persona} actions={reset} />
      <div>
        <SettingCard>
          {personaTraits.map((trait) => (
            <SettingRow
              key={trait.type}
              title={trait.title()}
              onTap={() => void personaTraitPage.open({ group, trait })}
            >
              {data[trait.type]}
              <i>{getPersonaIcon(trait, dataKey[trait.type], 24)}</i>
            </SettingRow>
          ))}
        </SettingCard>
      </div>
    </div>
  )
})
