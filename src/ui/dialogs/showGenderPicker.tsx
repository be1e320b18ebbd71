/*
 * Lets the user pick a gender from a wheel in a bottom sheet. Turning the wheel only changes the
 * selection within the sheet. "Done" pops the sheet with the selected option, which becomes the
 * result of `showGenderPicker`, while "Cancel" pops it with none.
 */
import { observer } from 'mobx-react-lite'
import { useState } from 'react'
import { navigator } from '../../core/navigator/Navigator'
import { page } from '../../core/navigator/page'
import { S } from '../../l10n/S'
import { TapHigh } from '../widgets/TapHigh'
import { WheelPicker } from '../widgets/WheelPicker'
import styles from './showGenderPicker.module.css'

export interface GenderOption {
  /**
   * Text in the language of the app, for showing only.
   */
  display: string
  /** Value for the back end, the same in all languages. */
  backendValue: string
}

/** Resolves to undefined if the user cancels. `current` is a `backendValue` or empty. */
export const showGenderPicker = (current: string): Promise<GenderOption | undefined> =>
  genderPicker.open({ current })

/**
 * The component is passed as a function because `GenderPicker` is a constant defined further down:
 * reading it right here would throw while the module loads.
 */
const genderPicker = page<{ current: string }, GenderOption>('/GenderPicker', () => GenderPicker, {
  kind: 'sheet',
})

const GenderPicker = observer(function GenderPicker({ current }: { current: string }) {
  // Built on each render, so the texts come from the current `S`. The order is that of the wheel,
  // and `selectedIndex` counts in it.
  const options = [
    { display: S.current.male, backendValue: 'Male' },
    { display: S.current.female, backendValue: 'Female' },
    { display: S.current.nonbinary, backendValue: 'Non-binary' },
  ]
  // "Female" gives 1. For an empty or unknown value `findIndex` returns -1, which is raised to 0,
  // the first option. The function runs on the first render only, so a later change of `current`
  // wouldn't move the wheel.
  const [selectedIndex, setSelectedIndex] = useState(() =>
    Math.max(
      0,
      options.findIndex(({ backendValue }) => backendValue === current),
    ),
  )
  return (
    <div className={styles.sheet}>
      <header className={styles.header}>
        <TapHigh className={styles.button} onTap={() => navigator.pop()}>
          {S.current.cancel}
        </TapHigh>
        <h2>{S.current.gender}</h2>
        <TapHigh
          className={`${styles.button} ${styles.done}`}
          onTap={() => navigator.pop(options[selectedIndex])}
        >
          {S.current.done}
        </TapHigh>
      </header>
      <WheelPicker
        label={S.current.gender}
        items={options.map(({ display }) => display)}
        selectedIndex={selectedIndex}
        onSelect={setSelectedIndex}
      />
    </div>
  )
})
