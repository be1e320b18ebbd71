import { observer } from 'mobx-react-lite'
import { useState } from 'react'
import { navigator } from '../../core/navigator/Navigator'
import { page } from '../../core/navigator/page'
import { S } from '../../l10n/S'
import { TapHigh } from '../widgets/TapHigh'
import { WheelPicker } from '../widgets/WheelPicker'
import styles from './showGenderPicker.module.css'

export interface GenderOption {
  display: string
  /** The value that the back end knows, whatever the language. */
  api: string
}

/** Resolves to nothing when the user changes their mind. `current` is an `api` value, or empty. */
export const showGenderPicker = (current: string): Promise<GenderOption | undefined> =>
  genderPicker.open({ current })

const genderPicker = page<{ current: string }, GenderOption>('/GenderPicker', () => GenderPicker, {
  kind: 'sheet',
})

const GenderPicker = observer(function GenderPicker({ current }: { current: string }) {
  const options = [
    { display: S.current.male, api: 'Male' },
    { display: S.current.female, api: 'Female' },
    { display: S.current.nonbinary, api: 'Non-binary' },
  ]
  const [selected, setSelected] = useState(() =>
    Math.max(
      0,
      options.findIndex(({ api }) => api === current),
    ),
  )
  return (
    <div className={styles.sheet}>
      <header className={styles.header}>
        <TapHigh className={styles.button} onTap={() => navigator.pop()}>
          {S.current.cancel}
        </TapHigh>
        <h2>{S.current.gender}</h2>
        <TapHigh className={`${styles.button} ${styles.done}`} onTap={() => navigator.pop(options[selected])}>
          {S.current.done}
        </TapHigh>
      </header>
      <WheelPicker
        label={S.current.gender}
        items={options.map(({ display }) => display)}
        selectedIndex={selected}
        onSelect={setSelected}
      />
    </div>
  )
})
