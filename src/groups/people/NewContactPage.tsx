import { observer } from 'mobx-react-lite'
import { useEffect, useRef, useState } from 'react'
import { LoadingUtil } from '../../core/feedback/LoadingUtil'
import { navigator } from '../../core/navigator/Navigator'
import { locator } from '../../core/ServiceLocator'
import { S } from '../../l10n/S'
import type { SearchUserBean } from '../../model/person/SearchUserBean'
import { qrCodeScanPage } from '../../routes/pages'
import { searchKey } from '../../ui/screen/searchKey'
import { useRetryOnline } from '../../ui/screen/useRetryOnline'
import { ComAppBar } from '../../ui/widgets/ComAppBar'
import { PictureIcon } from '../../ui/widgets/PictureIcon'
import { Spinner } from '../../ui/widgets/Spinner'
import { TapHigh } from '../../ui/widgets/TapHigh'
import { ContactPersonDatabaseController } from '../../user/ContactPersonDatabaseController'
import { NewContactController } from './NewContactController'
import styles from './NewContactPage.module.css'
import { PersonRow } from './PersonRow'
import { SearchEmptyStateView } from './SearchEmptyStateView'

/** Finds somebody among all who are here, and makes them a contact; whoever isn't here can be invited. */
export const NewContactPage = observer(function NewContactPage() {
  const [controller] = useState(() => new NewContactController())
  const { searchText, searchResult, failure } = controller
  const field = useRef<HTMLInputElement>(null)
  useEffect(() => {
    field.current!.focus({ preventScroll: true })
    return () => controller.stop()
  }, [controller])

  useRetryOnline(failure ? () => controller.search(searchText) : undefined)

  const people = searchResult.isLoading ? [] : searchResult.data
  const isIdle = !searchResult.isLoading && people.length === 0
  return (
    <section className={styles.sheet}>
      <ComAppBar title={S.current.newContact} />
      <div className={styles.results}>
        {searchResult.isLoading && <Spinner size={28} />}
        {people.length > 0 && (
          <ul>
            {people.map((person) => (
              <li key={person.user_id}>
                <PersonRow person={person}>
                  <button
                    type="button"
                    className={styles.add}
                    disabled={person.is_friend}
                    onClick={() => void makeContact(person)}
                  >
                    {S.current.add}
                  </button>
                </PersonRow>
              </li>
            ))}
          </ul>
        )}
        {isIdle && searchText !== '' && <SearchEmptyStateView text={searchText} failure={failure} />}
      </div>
      {isIdle && (
        <TapHigh
          className={`${styles.scan} ${searchText ? '' : styles.alone}`}
          onTap={() => void qrCodeScanPage.open({ isFromContacts: true })}
        >
          <PictureIcon name="groupChat_qrcodeIcon" size={searchText ? 24 : 56} />
          {S.current.addViaQrCode}
          {!searchText && <small>{S.current.scanToAddFriendsOrSearchBelow}</small>}
        </TapHigh>
      )}
      <label className={styles.search}>
        <PictureIcon name="search" size={20} />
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
          onKeyDown={searchKey}
        />
        {searchText && (
          <button
            type="button"
            aria-label={S.current.clear}
            // The focus stays where it is, and with it the keyboard.
            onMouseDown={(event) => event.preventDefault()}
            onClick={() => controller.search('')}
          >
            <PictureIcon name="closed" size={18} />
          </button>
        )}
      </label>
    </section>
  )
})

async function makeContact(person: SearchUserBean): Promise<void> {
  const sheet = navigator.top!
  const adding = locator.find(ContactPersonDatabaseController).add(person.user_id ?? '')
  const isContact = await LoadingUtil.during(adding)
  if (isContact) navigator.remove(sheet, person)
}
