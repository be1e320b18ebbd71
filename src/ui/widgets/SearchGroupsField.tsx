import { useEffect, useRef, useState } from 'react'
import { inAppLogUtil } from '../../core/inAppLogUtil'
import { PictureIcon } from './PictureIcon'
import styles from './SearchGroupsField.module.css'
import { TapHigh } from './TapHigh'
import { whenKeyboardMoves } from './whenKeyboardMoves'

interface Props {
  hintText: string
  /** With every change. */
  onChanged: (text: string) => void
}

/** A search box that rests with its hint in the middle, and becomes a text field when it is tapped. */
export function SearchGroupsField({ hintText, onChanged }: Props) {
  const [text, setText] = useState('')
  const field = useRef<HTMLInputElement>(null)

  useEffect(
    () =>
      whenKeyboardMoves((isShown) => {
        if (isShown) return
        field.current?.blur()
        inAppLogUtil.logError('Keyboard hidden')
      }),
    [],
  )
  const change = (next: string) => {
    setText(next)
    onChanged(next)
  }
  return (
    <label className={`${styles.box} ${text ? styles.filled : ''}`}>
      <PictureIcon name="ic_search_group_left" size={24} />
      <input
        ref={field}
        type="text"
        inputMode="search"
        enterKeyHint="search"
        autoComplete="off"
        placeholder={hintText}
        value={text}
        onChange={(event) => change(event.target.value)}
      />
      {text && (
        <TapHigh className={styles.clear} onTap={() => change('')}>
          <PictureIcon name="icon_dialog_close" size={20} />
        </TapHigh>
      )}
    </label>
  )
}
