/*
 * Renders a row of three tabs, keeps the selected one in its own state and reports each choice by
 * index.
 */
import { observer } from 'mobx-react-lite'
import { useState } from 'react'
import { S } from '../../l10n/S'
import styles from './CustomSingleSelect.module.css'
import { TapHigh } from './TapHigh'

/** Tabs that filter the list of chats: all, plots or characters. */
export const CustomSingleSelect = observer(function CustomSingleSelect({
  onChanged,
}: {
  /**
   * Gets 0 for all, 1 for plots and 2 for characters. It isn't called on mount, so the parent has
   * to start with 0 as well.
   */
  onChanged: (index: number) => void
}) {
  const [selectedIndex, setSelectedIndex] = useState(0)
  const select = (index: number) => {
    setSelectedIndex(index)
    onChanged(index)
  }
  return (
    <div className={styles.row} role="tablist">
      {[S.current.all, S.current.plots, S.current.characters].map((label, index) => (
        <TapHigh
          key={label}
          role="tab"
          aria-selected={index === selectedIndex}
          className={styles.tab}
          onTap={() => select(index)}
        >
          {label}
        </TapHigh>
      ))}
    </div>
  )
})
