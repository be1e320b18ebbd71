import { observer } from 'mobx-react-lite'
import { S } from '../../l10n/S'
import { EmptyWidget } from '../../ui/widgets/lists/EmptyWidget'
import { prefilledInvitationUrls } from './prefilledInvitationUrls'
import styles from './SearchEmptyStateView.module.css'

const emailPattern = /^[A-Za-z0-9._%+-]+@[A-Za-z0-9.-]+\.[A-Za-z]{2,}$/

interface Props {
  searchText: string
  /** Why the search failed. Empty if it succeeded without results. */
  errorMessage: string
}

/** Shown when a search finds no users. Offers an invitation for a phone number or an email address. */
export const SearchEmptyStateView = observer(function SearchEmptyStateView({
  searchText,
  errorMessage,
}: Props) {
  const isPhone = /^\d+$/.test(searchText)
  const canInvite = isPhone || emailPattern.test(searchText)
  if (errorMessage || !canInvite) {
    return (
      <EmptyWidget
        image="chatGroup_noData"
        imageWidth={150}
        text={errorMessage || S.current.noUserFoundtryADifferentKeyword}
        topPadding={60}
      />
    )
  }
  return (
    <p className={styles.invitation}>
      {isPhone ? S.current.thisPhoneNumberIsNotOnZrovi : S.current.thisEmailIsNotOnZorvi}
      <a href={isPhone ? prefilledInvitationUrls.sms(searchText) : prefilledInvitationUrls.email(searchText)}>
        {S.current.inviteNow}
      </a>
    </p>
  )
})
