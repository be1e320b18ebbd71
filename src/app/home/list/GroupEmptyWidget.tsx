import { observer } from 'mobx-react-lite'
import { S } from '../../../l10n/S'
import { svgUrl } from '../../../ui/pictures/svgUrl'
import { CustomButton } from '../../../ui/widgets/CustomButton'
import { startGroup } from '../startGroup'
import styles from './GroupEmptyWidget.module.css'

interface Props {
  isFiltered: boolean
  /** Has the page to itself: a search leaves nothing above it. */
  isFullPage?: boolean
  /** There may be conversations, but they can't be had. */
  hasLoadFailed?: boolean
}

/** In place of a list without conversations. */
export const GroupEmptyWidget = observer(function GroupEmptyWidget({
  isFiltered,
  isFullPage,
  hasLoadFailed,
}: Props) {
  const isNew = !isFiltered && !hasLoadFailed
  const reason = hasLoadFailed ? S.current.loadFailed : S.current.connectWithFriendsToStartAGroupChat
  return (
    <div className={`${styles.empty} ${isFullPage ? '' : styles.belowGames}`}>
      <img src={svgUrl('group_chat_empty')} alt="" />
      <p>{isFiltered ? S.current.noResult : reason}</p>
      {isNew && (
        <CustomButton type="primary" className={styles.start} onPressed={() => void startGroup()}>
          {S.current.createGroupChat}
        </CustomButton>
      )}
    </div>
  )
})
