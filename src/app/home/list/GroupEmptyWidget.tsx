import { observer } from 'mobx-react-lite'
import { S } from '../../../l10n/S'
import { picture } from '../../../ui/pictures/picture'
import { CustomButton } from '../../../ui/widgets/CustomButton'
import { startGroup } from '../startGroup'
import styles from './GroupEmptyWidget.module.css'

interface Props {
  isNarrowed: boolean
  /** Has the page to itself: a search leaves nothing above it. */
  isAlone?: boolean
  /** There may be conversations, but they can't be had. */
  hasFailed?: boolean
}

/** In place of a list without conversations. */
export const GroupEmptyWidget = observer(function GroupEmptyWidget({
  isNarrowed,
  isAlone,
  hasFailed,
}: Props) {
  const isNew = !isNarrowed && !hasFailed
  const reason = hasFailed ? S.current.loadFailed : S.current.connectWithFriendsToStartAGroupChat
  return (
    <div className={`${styles.empty} ${isAlone ? '' : styles.belowGames}`}>
      <img src={picture('group_chat_empty')} alt="" />
      <p>{isNarrowed ? S.current.noResult : reason}</p>
      {isNew && (
        <CustomButton type="primary" className={styles.start} onPressed={() => void startGroup()}>
          {S.current.createGroupChat}
        </CustomButton>
      )}
    </div>
  )
})
