import { observer } from 'mobx-react-lite'
import { S } from '../../l10n/S'
import type { GroupChat } from '../../model/group/GroupChat'
import { ComAppBar } from '../../ui/widgets/ComAppBar'
import { personaChoicePage } from '../pages'
import { SettingCard, SettingRow } from '../settings/SettingRow'
import { personaSign } from './PersonaTags'
import { personaSides, resetPersona } from './personaSides'
import styles from './ZorviPersonaListPage.module.css'

/** The assistant's whole character in a group. */
export const ZorviPersonaListPage = observer(function ZorviPersonaListPage({ group }: { group: GroupChat }) {
  const { data = {}, dataKey = {} } = group.zorviPersona ?? {}
  const isEmpty = personaSides.every(({ type }) => !data[type])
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
          {personaSides.map((side) => (
            <SettingRow
              key={side.type}
              title={side.title()}
              onTap={() => void personaChoicePage.open({ group, side })}
            >
              {data[side.type]}
              <i>{personaSign(side, dataKey[side.type], 24)}</i>
            </SettingRow>
          ))}
        </SettingCard>
      </div>
    </div>
  )
})
