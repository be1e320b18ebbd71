import { observer } from 'mobx-react-lite'
import { navigator } from '../../core/navigator/Navigator'
import { S } from '../../l10n/S'
import { picture } from '../../ui/pictures/picture'
import { PictureIcon } from '../../ui/widgets/PictureIcon'
import type { SubscribeMemberProps } from '../subscribeMemberPage'
import styles from './SubscribeMemberPage.module.css'

export const SubscribeMemberPage = observer(function SubscribeMemberPage(_: SubscribeMemberProps) {
  return (
    <div className={styles.page} style={{ backgroundImage: `url("${picture('ic_subscribe_member_bg')}")` }}>
      <header className={styles.bar}>
        <button type="button" aria-label={S.current.back} onClick={() => navigator.pop()}>
          <PictureIcon name="icon_back" size={24} />
        </button>
      </header>
      <h1 className={styles.title}>
        {S.current.upgradeBig}
        <br />
        {S.current.yourplan}
      </h1>
    </div>
  )
})
