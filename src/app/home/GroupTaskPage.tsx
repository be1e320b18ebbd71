import { reaction } from 'mobx'
import { observer } from 'mobx-react-lite'
import { useEffect, useState } from 'react'
import { mineInfoPage } from '../../account/pages'
import { ApiProvider } from '../../core/ApiProvider'
import { trackVisibleTime } from '../../core/navigator/trackVisibleTime'
import { useOwnRoute } from '../../core/navigator/useOwnRoute'
import { reportPageUsage } from '../../core/reportPageUsage'
import { locator } from '../../core/ServiceLocator'
import { AgoraLogic } from '../../im/AgoraLogic'
import { S } from '../../l10n/S'
import { SubscribeTitleWidget } from '../../membership/SubscribeTitleWidget'
import { AnalyticEvent } from '../../platform/analytics/AnalyticEvent'
import { openCharacterCreator } from '../../routes/openCharacterCreator'
import { ComAppBar } from '../../ui/widgets/ComAppBar'
import { SvgIcon } from '../../ui/widgets/SvgIcon'
import { GroupTaskLogic } from './GroupTaskLogic'
import styles from './GroupTaskPage.module.css'
import { GroupChatPage } from './list/GroupChatPage'
import { MainTabLogic } from './MainTabLogic'
import { SignedInServices } from './SignedInServices'
import { startGroup } from './startGroup'

/** Connecting takes a moment every time; it is news only when it takes longer. */
function useTrueForAtLeast(isTrue: boolean, milliseconds: number): boolean {
  const [hasLasted, setLasted] = useState(false)
  useEffect(() => {
    if (!isTrue) return setLasted(false)
    const timer = setTimeout(() => setLasted(true), milliseconds)
    return () => clearTimeout(timer)
  }, [isTrue, milliseconds])
  return isTrue && hasLasted
}

/** The home page: the way to the account, how the connection is, and the conversations. */
export const GroupTaskPage = observer(function GroupTaskPage({ services }: { services: SignedInServices }) {
  const [agora] = useState(() => locator.find(AgoraLogic))
  const [mainTab] = useState(() => locator.find(MainTabLogic))
  const [areGroupsHere, setGroupsHere] = useState(false)
  const isAway = useTrueForAtLeast(agora.loginState !== '' && !agora.hasStorageFailed, 800)
  // Whoever signs out waits for nothing any more.
  const isWaiting = isAway && !locator.find(ApiProvider).isLoggingOut

  useEffect(() => {
    // A session that has ended meanwhile has taken along what the groups are drawn from.
    void services
      .waitForStoredGroups()
      .then(() => setGroupsHere(locator.maybeFind(SignedInServices) === services))
  }, [services])
  const page = useOwnRoute()
  useEffect(() => trackVisibleTime(page, reportPageUsage('group_list')), [page])
  useEffect(
    () =>
      reaction(
        () => mainTab.groupTaskType,
        (type) => {
          if (type === 'tasks') void locator.find(GroupTaskLogic).loadTasks()
        },
      ),
    [mainTab],
  )

  const settings = (
    <button
      type="button"
      className={styles.settings}
      aria-label={S.current.profile}
      onClick={() => mineInfoPage.open()}
    >
      <SvgIcon name="home_new_set_icon" size={24} />
    </button>
  )
  const actions = (
    <>
      <button
        type="button"
        className={styles.settings}
        aria-label={S.current.createCharacter}
        onClick={() => openCharacterCreator(AnalyticEvent.avatarGameListClick)}
      >
        <SvgIcon name="ic_add_role" size={24} />
      </button>
      <button
        type="button"
        className={styles.settings}
        aria-label={S.current.createGroupChat}
        onClick={() => void startGroup()}
      >
        <SvgIcon name="home_new_group" size={24} />
      </button>
    </>
  )
  // Its frame alone, for a moment, would only flicker.
  if (!areGroupsHere) return null
  return (
    <div className={styles.page}>
      <ComAppBar
        title="Zorvi"
        isConnected={!isWaiting}
        {...(!isWaiting && { titleWidget: <SubscribeTitleWidget title="Zorvi" /> })}
        showLeading={false}
        leading={settings}
        actions={actions}
      />
      <div className={styles.list}>
        <GroupChatPage agora={agora} />
      </div>
    </div>
  )
})
