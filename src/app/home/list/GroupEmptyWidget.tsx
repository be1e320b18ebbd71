import { observer } from 'mobx-react-lite'
import { S } from '../../../l10n/S'
import { svgUrl } from '../../../ui/pictures/svgUrl'
import { CustomButton } from '../../../ui/widgets/CustomButton'
import { pickMembersAndStartChat } from '../pickMembersAndStartChat'
import styles from './GroupEmptyWidget.module.css'

interface Props {
  isFiltered: boolean
  /** Nothing else is on the page, as during a search. */
  isFullPage?: boolean
  /** The chats couldn't be loaded, so there may be some. */
  hasLoadFailed?: boolean
}

/** Shown instead of an empty list of chats. */
export const GroupEmptyWidget = observer(function GroupEmptyWidget({
  isFiltered,
  isFullPage,
  hasLoadFailed,
}: Props) {
  const hasNoChats = !isFiltered && !hasLoadFailed
  const reason = hasLoadFailed ? S.current.loadFailed : S.current.connectWithFriendsToStartAGroupChat
  return (
    <div className={`${styles.empty} ${isFullPage ? '' : styles.belowGames}`}>
      <img src={svgUrl('group_chat_empty')} alt="" />
      <p>{isFiltered ? S.current.noResult : reason}</p>
      {hasNoChats && (
        <CustomButton
          type="primary"
          className={styles.start}
          onPressed={() => void pickMembersAndStartChat()}
        >
          {S.current.createGroupChat}
        </CustomButton>
      )}
    </div>
  )
})
