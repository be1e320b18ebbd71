import { reaction } from 'mobx'
import { observer } from 'mobx-react-lite'
import { useEffect, useState } from 'react'
import { ownProfilePage } from '../../account/pages'
import { ApiProvider } from '../../core/ApiProvider'
import { createPageUsageReporter } from '../../core/createPageUsageReporter'
import { trackVisibleTime } from '../../core/navigator/trackVisibleTime'
import { useOwnRoute } from '../../core/navigator/useOwnRoute'
import { locator } from '../../core/ServiceLocator'
import { AgoraLogic } from '../../im/AgoraLogic'
import { S } from '../../l10n/S'
import { SubscribeTitleWidget } from '../../membership/SubscribeTitleWidget'
import { AnalyticEvent } from '../../platform/analytics/AnalyticEvent'
import { openGameAvatarPage } from '../../routes/openGameAvatarPage'
import { ComAppBar } from '../../ui/widgets/ComAppBar'
import { SvgIcon } from '../../ui/widgets/SvgIcon'
import { GroupTaskLogic } from './GroupTaskLogic'
import styles from './GroupTaskPage.module.css'
import { GroupChatPage } from './list/GroupChatPage'
import { MainTabLogic } from './MainTabLogic'
import { pickMembersAndStartChat } from './pickMembersAndStartChat'
import { SignedInServices } from './SignedInServices'

/** A connection that is lost for less than this, in ms, isn't shown. Connecting takes a moment at every start. */
const disconnectedDelay = 800

/** True once `isTrue` has been true for `delayMs`. */
function useTrueForAtLeast(isTrue: boolean, delayMs: number): boolean {
  const [isDelayOver, setDelayOver] = useState(false)
  useEffect(() => {
    if (!isTrue) return setDelayOver(false)
    const timer = setTimeout(() => setDelayOver(true), delayMs)
    return () => clearTimeout(timer)
  }, [isTrue, delayMs])
  return isTrue && isDelayOver
}

/** The home page: connection status, list of chats, and buttons for the profile, a new character and a new group. */
export const GroupTaskPage = observer(function GroupTaskPage({ services }: { services: SignedInServices }) {
  const [agora] = useState(() => locator.find(AgoraLogic))
  const [mainTab] = useState(() => locator.find(MainTabLogic))
  const [isReadyToRender, setReadyToRender] = useState(false)
  const isServiceAvailable = agora.loginState === ''
  const isDisconnected = useTrueForAtLeast(!isServiceAvailable && !agora.hasStorageFailed, disconnectedDelay)
  // Signing out disconnects, too, but isn't followed by a reconnect.
  const isReconnecting = isDisconnected && !locator.find(ApiProvider).isLoggingOut

  useEffect(() => {
    // If the session has ended meanwhile, the services that the list needs are gone.
    void services
      .waitForStoredGroups()
      .then(() => setReadyToRender(locator.maybeFind(SignedInServices) === services))
  }, [services])
  const page = useOwnRoute()
  useEffect(() => trackVisibleTime(page, createPageUsageReporter('group_list')), [page])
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

  const profileButton = (
    <button
      type="button"
      className={styles.settings}
      aria-label={S.current.profile}
      onClick={() => ownProfilePage.open()}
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
        onClick={() => openGameAvatarPage(AnalyticEvent.avatarGameListClick)}
      >
        <SvgIcon name="ic_add_role" size={24} />
      </button>
      <button
        type="button"
        className={styles.settings}
        aria-label={S.current.createGroupChat}
        onClick={() => void pickMembersAndStartChat()}
      >
        <SvgIcon name="home_new_group" size={24} />
      </button>
    </>
  )
  // An empty frame would only flicker until the groups are there.
  if (!isReadyToRender) return null
  return (
    <div className={styles.page}>
      <ComAppBar
        title="Zorvi"
        isConnected={!isReconnecting}
        {...(!isReconnecting && { titleWidget: <SubscribeTitleWidget title="Zorvi" /> })}
        showLeading={false}
        leading={profileButton}
        actions={actions}
      />
      <div className={styles.list}>
        <GroupChatPage agora={agora} />
      </div>
    </div>
  )
})
