import { observer } from 'mobx-react-lite'
import { S } from '../../l10n/S'
import { picture } from '../../ui/pictures/picture'
import styles from './GroupEmptyWidget.module.css'

interface Props {
  isNarrowed: boolean
  /** There may be conversations, but they can't be had. */
  hasFailed?: boolean
}

/** In place of a list without conversations. */
export const GroupEmptyWidget = observer(function GroupEmptyWidget({ isNarrowed, hasFailed }: Props) {
  const reason = hasFailed ? S.current.loadFailed : S.current.connectWithFriendsToStartAGroupChat
  return (
    <div className={styles.empty}>
      <img src={picture('group_chat_empty')} alt="" />
      <p>{isNarrowed ? S.current.noResult : reason}</p>
    </div>
  )
})
