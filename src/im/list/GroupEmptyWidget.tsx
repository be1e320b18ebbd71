import { observer } from 'mobx-react-lite'
import { S } from '../../l10n/S'
import { picture } from '../../ui/pictures/picture'
import styles from './GroupEmptyWidget.module.css'

/** In place of a list without conversations. */
export const GroupEmptyWidget = observer(function GroupEmptyWidget({ isNarrowed }: { isNarrowed: boolean }) {
  return (
    <div className={styles.empty}>
      <img src={picture('group_chat_empty')} alt="" />
      <p>{isNarrowed ? S.current.noResult : S.current.connectWithFriendsToStartAGroupChat}</p>
    </div>
  )
})
