/*
 * Keeps the search text in its own state and reports each change to the parent. Typing, the clear
 * button and the back button all go through `changeText`, so the field and the parent's results
 * stay in step. Hiding the on-screen keyboard takes the focus from the field but leaves the text.
 */
import { observer } from 'mobx-react-lite'
import { useEffect, useLayoutEffect, useRef, useState } from 'react'
import { inAppLogUtil } from '../../core/inAppLogUtil'
import { navigator } from '../../core/navigator/Navigator'
import { S } from '../../l10n/S'
import { hideKeyboardOnEnter } from '../screen/hideKeyboardOnEnter'
import { onKeyboardToggle } from '../screen/onKeyboardToggle'
import styles from './SearchGroupsField.module.css'
import { SvgIcon } from './SvgIcon'
import { polyfillFieldSizing } from './text/polyfillFieldSizing'

interface Props {
  hintText: string
  onChanged: (text: string) => void
}

/** Search field with a centered placeholder until it's focused. The back button clears the search. */
export const SearchGroupsField = observer(function SearchGroupsField({ hintText, onChanged }: Props) {
  const [text, setText] = useState('')
  const field = useRef<HTMLInputElement>(null)

  useEffect(
    () =>
      onKeyboardToggle((isShown) => {
        if (isShown) return
        // The keyboard can be hidden while the field keeps its focus, so the focus is removed
        // here.
        field.current?.blur()
        inAppLogUtil.logInfo('Keyboard hidden')
      }),
    [],
  )
  // Without a dependency list, this runs after every render and before the browser paints, so the
  // sizing can follow each change of the text.
  useLayoutEffect(() => polyfillFieldSizing(field.current))
  const changeText = (newText: string) => {
    setText(newText)
    onChanged(newText)
  }
  // Changes only between empty and filled. Typing "a" and then "ab" leaves it true, so the effect
  // below keeps its back handler. Clearing the text runs the effect's cleanup.
  const isSearching = text !== ''
  // biome-ignore lint/correctness/useExhaustiveDependencies: one back handler per search, not per keystroke
  useEffect(() => (isSearching ? navigator.pushBackHandler(() => changeText('')) : undefined), [isSearching])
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
        onChange={(event) => changeText(event.target.value)}
        onKeyDown={hideKeyboardOnEnter}
      />
      {text && (
        <button
          type="button"
          className={styles.clear}
          aria-label={S.current.clear}
          // Keeps the focus in the field, and the on-screen keyboard open.
          onMouseDown={(event) => event.preventDefault()}
          onClick={() => changeText('')}
        >
          <SvgIcon name="icon_dialog_close" size={20} />
        </button>
      )}
    </label>
  )
})
