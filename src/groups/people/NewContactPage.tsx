/*
 * Renders the search of a controller that lives as long as the page: typing calls `search`, and
 * the observer redraws when the results change. Either a spinner, a list of users, or the empty
 * state and the QR code button are shown. Adding a user goes through the contact database and
 * closes the sheet if it succeeds.
 */
import { observer } from 'mobx-react-lite'
import { useEffect, useRef, useState } from 'react'
import { LoadingUtil } from '../../core/feedback/LoadingUtil'
import { navigator } from '../../core/navigator/Navigator'
import { locator } from '../../core/ServiceLocator'
import { S } from '../../l10n/S'
import type { SearchUserBean } from '../../model/person/SearchUserBean'
import { qrCodeScanPage } from '../../routes/pages'
import { hideKeyboardOnEnter } from '../../ui/screen/hideKeyboardOnEnter'
import { useRetryWhenOnline } from '../../ui/screen/useRetryWhenOnline'
import { ComAppBar } from '../../ui/widgets/ComAppBar'
import { Spinner } from '../../ui/widgets/Spinner'
import { SvgIcon } from '../../ui/widgets/SvgIcon'
import { TapHigh } from '../../ui/widgets/TapHigh'
import { ContactPersonDatabaseController } from '../../user/ContactPersonDatabaseController'
import { NewContactController } from './NewContactController'
import styles from './NewContactPage.module.css'
import { SearchEmptyStateView } from './SearchEmptyStateView'
import { UserRow } from './UserRow'

/** Searches all users and adds them as contacts. People who don't use the app yet can be invited. */
export const NewContactPage = observer(function NewContactPage() {
  // Created once in the state initializer; a new controller on each render would lose the text and
  // the running timer.
  const [controller] = useState(() => new NewContactController())
  const { searchText, searchResult, errorMessage } = controller
  const field = useRef<HTMLInputElement>(null)
  useEffect(() => {
    field.current!.focus({ preventScroll: true })
    // Without this, a search typed just before closing would still send its request after the page
    // is gone.
    return () => controller.cancelSearch()
  }, [controller])

  // Active only after a failure. Repeating the same text clears the error and passes through the
  // debounce again, so the request leaves 200 ms later.
  useRetryWhenOnline(errorMessage ? () => controller.search(searchText) : undefined)

  // `data` is read only once loading is over; until then the list stays empty and the spinner
  // stands alone.
  const users = searchResult.isLoading ? [] : searchResult.data
  // Also true before anything is typed, and for text that is no valid query. The empty state
  // therefore checks for text as well, while the QR code button shows in both cases, larger when
  // the field is empty.
  const hasNoUsers = !searchResult.isLoading && users.length === 0
  return (
    <section className={styles.sheet}>
      <ComAppBar title={S.current.newContact} />
      <div className={styles.results}>
        {searchResult.isLoading && <Spinner size={28} />}
        {users.length > 0 && (
          <ul>
            {users.map((user) => (
              <li key={user.user_id}>
                <UserRow user={user}>
                  <button
                    type="button"
                    className={styles.add}
                    disabled={user.is_friend}
                    onClick={() => void addContact(user)}
                  >
                    {S.current.add}
                  </button>
                </UserRow>
              </li>
            ))}
          </ul>
        )}
        {hasNoUsers && searchText !== '' && (
          <SearchEmptyStateView searchText={searchText} errorMessage={errorMessage} />
        )}
      </div>
      {hasNoUsers && (
        <TapHigh
          className={`${styles.scan} ${searchText ? '' : styles.alone}`}
          onTap={() => void qrCodeScanPage.open({ isFromContacts: true })}
        >
          <SvgIcon name="groupChat_qrcodeIcon" size={searchText ? 24 : 56} />
          {S.current.addViaQrCode}
          {!searchText && <small>{S.current.scanToAddFriendsOrSearchBelow}</small>}
        </TapHigh>
      )}
      <label className={styles.search}>
        <SvgIcon name="search" size={20} />
        <input
          ref={field}
          type="text"
          inputMode="search"
          enterKeyHint="search"
          autoComplete="off"
          aria-label={S.current.searchByNameEmailOrPhone}
          placeholder={S.current.searchByNameEmailOrPhone}
          value={searchText}
          onChange={(event) => controller.search(event.target.value)}
          onKeyDown={hideKeyboardOnEnter}
        />
        {searchText && (
          <button
            type="button"
            aria-label={S.current.clear}
            // Keeps the focus in the text field, so that the keyboard stays open.
            onMouseDown={(event) => event.preventDefault()}
            onClick={() => controller.search('')}
          >
            <SvgIcon name="closed" size={18} />
          </button>
        )}
      </label>
    </section>
  )
})

/**
 * Adds the user while a loading indicator is shown. If that fails, the sheet stays open with its
 * results, so another attempt is possible.
 */
async function addContact(user: SearchUserBean): Promise<void> {
  // Remembered before the request, because something else may be on top by the time it finishes.
  const sheet = navigator.top!
  const request = locator.find(ContactPersonDatabaseController).addContact(user.user_id ?? '')
  const isContact = await LoadingUtil.showWhile(request)
  // Removes exactly the remembered sheet and hands over the added user as its result.
  if (isContact) navigator.remove(sheet, user)
}
