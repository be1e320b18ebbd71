import { observer } from 'mobx-react-lite'
import { S } from '../../l10n/S'
import { EmptyWidget } from '../../ui/widgets/lists/EmptyWidget'
import { invitationBy } from './invitationText'
import styles from './SearchEmptyStateView.module.css'

const emailAddress = /^[A-Za-z0-9._%+-]+@[A-Za-z0-9.-]+\.[A-Za-z]{2,}$/

interface Props {
  text: string
  /** Why nobody could be looked for; empty when somebody has looked. */
  failure: string
}

/** Nobody was found. Whoever was looked for by a number or an address can still be invited. */
export const SearchEmptyStateView = observer(function SearchEmptyStateView({ text, failure }: Props) {
  const isPhone = /^\d+$/.test(text)
  if (failure || (!isPhone && !emailAddress.test(text))) {
    return (
      <EmptyWidget
        image="chatGroup_noData"
        imageWidth={150}
        text={failure || S.current.noUserFoundtryADifferentKeyword}
        topPadding={60}
      />
    )
  }
  return (
    <p className={styles.invitation}>
      {isPhone ? S.current.thisPhoneNumberIsNotOnZrovi : S.current.thisEmailIsNotOnZorvi}
      <a href={isPhone ? invitationBy.sms(text) : invitationBy.email(text)}>{S.current.inviteNow}</a>
    </p>
  )
})
