/*
 * Renders the state of a `MentionPicker` as a bottom sheet with a search field, the assistant, the
 * members by letter and an alphabet for jumping. The picker owns the query and the selection, and
 * the components here only read them and call `search` and `select`. Because they are observers, a
 * letter typed into the composer updates the sheet just like one typed into its own field. Tapping
 * a row records the user and then pops the navigator.
 */
import { observer } from 'mobx-react-lite'
import { useRef } from 'react'
import { navigator } from '../../../core/navigator/Navigator'
import { S } from '../../../l10n/S'
import type { GroupUserBean } from '../../../model/person/GroupUserBean'
import { vibration } from '../../../platform/vibration/vibration'
import { BottomSheet } from '../../../ui/dialogs/BottomSheet'
import { svgUrl } from '../../../ui/pictures/svgUrl'
import { CommonErrorWidget } from '../../../ui/widgets/CommonErrorWidget'
import { SvgIcon } from '../../../ui/widgets/SvgIcon'
import { polyfillFieldSizing } from '../../../ui/widgets/text/polyfillFieldSizing'
import styles from './ContactPickerModal.module.css'
import { LetterGroup } from './LetterGroup'
import { LetterIndex } from './LetterIndex'
import { MemberRow } from './MemberRow'
import type { MentionPicker } from './MentionPicker'

/** Lists with fewer members are rendered as a whole. */
const minLazyListLength = 50

interface Props {
  picker: MentionPicker
}

/** Sheet that lists the members of a group alphabetically and filters them by what the user types. */
export const ContactPickerModal = observer(function ContactPickerModal({ picker }: Props) {
  const { administrator, isAdministratorShown, isSearching, filteredGroupedContacts, selected } = picker
  // Counts the members left by the filter, without the assistant. A group of 60 is rendered
  // lazily, but once a search leaves 10 of them, they are below the limit and their rows appear at
  // once.
  const contactCount = filteredGroupedContacts.reduce((sum, { contacts }) => sum + contacts.length, 0)
  const list = useRef<HTMLDivElement>(null)

  const pick = (user: GroupUserBean) => {
    vibration.vibrate(20)
    picker.select(user)
    navigator.pop()
  }
  // The list exists whenever this is called: the alphabet is only shown without a search, while
  // the empty picture that takes the place of the list needs one.
  const scrollTo = (letter: string) => {
    // Finds the section by the attribute that `LetterGroup` sets. The quotes are needed for
    // letters such as "#", which isn't a valid unquoted value.
    const header = list.current!.querySelector(`[data-letter="${letter}"]`)
    header?.scrollIntoView({ block: 'start', behavior: 'smooth' })
  }
  // Until somebody is selected, `isSelected` stays undefined and the rows have no marks. After
  // that it is a boolean, found by object identity, so `selected` must hold the same objects as
  // the list.
  const renderUser = (user: GroupUserBean, email = '') => (
    <CommonErrorWidget key={user.id} resetKey={user}>
      <MemberRow
        user={user}
        name={picker.getDisplayName(user)}
        email={email}
        isSelected={selected.length > 0 ? selected.includes(user) : undefined}
        onTap={() => pick(user)}
      />
    </CommonErrorWidget>
  )
  return (
    <BottomSheet className={styles.sheet}>
      <h2 className={styles.mode}>{S.current.multipleChoices}</h2>
      <SearchField picker={picker} />
      <div className={styles.area}>
        {picker.isEmpty ? (
          <img className={styles.empty} src={svgUrl('ic_empty')} alt="" />
        ) : (
          // Preventing mousedown keeps the keyboard open while the user picks someone.
          // biome-ignore lint/a11y/noStaticElementInteractions: the rows handle taps
          <div ref={list} className={styles.list} onMouseDown={(event) => event.preventDefault()}>
            {administrator && isAdministratorShown && renderUser(administrator)}
            {filteredGroupedContacts.map((group) => (
              <LetterGroup
                key={group.letter}
                group={group}
                isEager={contactCount < minLazyListLength}
                renderRow={(user) => renderUser(user, user.email)}
              />
            ))}
          </div>
        )}
        {!isSearching && selected.length === 0 && (
          <LetterIndex
            letters={filteredGroupedContacts.map(({ letter }) => letter)}
            onLetterChange={scrollTo}
          />
        )}
      </div>
    </BottomSheet>
  )
})

/** Shows the text that the user types into the composer, and can be edited as well. */
const SearchField = observer(function SearchField({ picker }: Props) {
  return (
    <label className={styles.search}>
      <SvgIcon name="ic_search_group_left" size={20} />
      <input
        ref={(field) => polyfillFieldSizing(field)}
        type="text"
        autoComplete="off"
        enterKeyHint="search"
        aria-label={S.current.searchByNameEmailOrPhone}
        placeholder={S.current.searchByNameEmailOrPhone}
        value={picker.query}
        onChange={(event) => picker.search(event.target.value)}
      />
      <i className={styles.caret} />
      {picker.query && (
        <button
          type="button"
          aria-label={S.current.clear}
          onMouseDown={(event) => event.preventDefault()}
          onClick={() => picker.search('')}
        >
          <SvgIcon name="icon_dialog_close" size={20} />
        </button>
      )}
    </label>
  )
})
