import { observer } from 'mobx-react-lite'
import { useEffect, useLayoutEffect, useRef, useState } from 'react'
import { inAppLogUtil } from '../../core/inAppLogUtil'
import { navigator } from '../../core/navigator/Navigator'
import { S } from '../../l10n/S'
import { blurOnEnter } from '../screen/blurOnEnter'
import { onKeyboardToggle } from '../screen/onKeyboardToggle'
import styles from './SearchGroupsField.module.css'
import { SvgIcon } from './SvgIcon'
import { fitInputWidth } from './text/fitInputWidth'

interface Props {
  hintText: string
  /** With every change. */
  onChanged: (text: string) => void
}

/** A search box that rests with its hint in the middle, and becomes a text field when it is tapped. Back ends the search. */
export const SearchGroupsField = observer(function SearchGroupsField({ hintText, onChanged }: Props) {
  const [text, setText] = useState('')
  const field = useRef<HTMLInputElement>(null)

  useEffect(
    () =>
      onKeyboardToggle((isShown) => {
        if (isShown) return
        field.current?.blur()
        inAppLogUtil.logInfo('Keyboard hidden')
      }),
    [],
  )
  useLayoutEffect(() => fitInputWidth(field.current))
  const change = (next: string) => {
    setText(next)
    onChanged(next)
  }
  const isSearching = text !== ''
  // biome-ignore lint/correctness/useExhaustiveDependencies: one search is one panel, however often its text changes
  useEffect(() => (isSearching ? navigator.pushBackHandler(() => change('')) : undefined), [isSearching])
  return (
    <label className={`${styles.box} ${text ? styles.filled : ''}`}>
      <SvgIcon name="ic_search_group_left" size={24} />
      <input
        ref={field}
        type="text"
        inputMode="search"
        enterKeyHint="search"
        autoComplete="off"
        aria-label={hintText}
        placeholder={hintText}
        value={text}
        onChange={(event) => change(event.target.value)}
        onKeyDown={blurOnEnter}
      />
      {text && (
        <button
          type="button"
          className={styles.clear}
          aria-label={S.current.clear}
          // The focus stays where it is, and with it the keyboard.
          onMouseDown={(event) => event.preventDefault()}
          onClick={() => change('')}
        >
          <SvgIcon name="icon_dialog_close" size={20} />
        </button>
      )}
    </label>
  )
})
