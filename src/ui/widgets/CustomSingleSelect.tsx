import { observer } from 'mobx-react-lite'
import { useState } from 'react'
import { S } from '../../l10n/S'
import styles from './CustomSingleSelect.module.css'
import { TapHigh } from './TapHigh'

/** All, plots or characters. */
export const CustomSingleSelect = observer(function CustomSingleSelect({
  onChanged,
}: {
  onChanged: (index: number) => void
}) {
  const [selected, setSelected] = useState(0)
  const choose = (index: number) => {
    setSelected(index)
    onChanged(index)
  }
  return (
    <div className={styles.row} role="tablist">
      {[S.current.all, S.current.plots, S.current.characters].map((label, index) => (
        <TapHigh
          key={label}
          role="tab"
          aria-selected={index === selected}
          className={styles.tab}
          onTap={() => choose(index)}
        >
          {label}
        </TapHigh>
      ))}
    </div>
  )
})
