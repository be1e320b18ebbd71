import { observer } from 'mobx-react-lite'
import { useEffect, useRef, useState } from 'react'
import { warmUpWhenIdle } from '../../../chat/prerenderConversation'
import { showFailToast } from '../../../core/feedback/toastUtil'
import { GamesSection } from '../../../games/GamesSection'
import { groupGameLogic } from '../../../games/GroupGameLogic'
import type { AgoraLogic } from '../../../im/AgoraLogic'
import type { GroupFilter } from '../../../im/store/GroupStore'
import { storedGroups } from '../../../im/storedGroups'
import { S } from '../../../l10n/S'
import { GroupChat } from '../../../model/group/GroupChat'
import { gameCenter } from '../../../routes/pages'
import { svgUrl } from '../../../ui/pictures/svgUrl'
import { CommonErrorWidget } from '../../../ui/widgets/CommonErrorWidget'
import { CustomSingleSelect } from '../../../ui/widgets/CustomSingleSelect'
import { RefreshableList } from '../../../ui/widgets/lists/RefreshableList'
import { SearchGroupsField } from '../../../ui/widgets/SearchGroupsField'
import { SvgIcon } from '../../../ui/widgets/SvgIcon'
import { TapHigh } from '../../../ui/widgets/TapHigh'
import styles from './GroupChatPage.module.css'
import { GroupEmptyWidget } from './GroupEmptyWidget'
import { GroupList } from './GroupList'
import { GroupListSkeleton } from './GroupListSkeleton'

/** As the selector shows them. */
const filterOptions: GroupFilter[] = [0, 2, 3]
/** Reading everything again more often than this finds nothing new. */
const minRefreshInterval = 30_000
/** So long the games wait for the conversations, to know how much room these leave them. */
const conversationsTimeout = 10_000

/** The user's conversations, the heart of the home page. */
export const GroupChatPage = observer(function GroupChatPage({ agora }: { agora: AgoraLogic }) {
  const lastRefresh = useRef(0)
  const [isLate, setLate] = useState(false)
  useEffect(() => {
    const timer = setTimeout(() => setLate(true), conversationsTimeout)
    return () => clearTimeout(timer)
  }, [])
  const [hasStored] = useState(() => storedGroups.getTopGroupIds(agora.agoraUserId).length > 0)
  // How many conversations there are says how much room the games have: what comes below waits for that.
  const isCounted = hasStored || agora.listLoaded || agora.hasStorageFailed || isLate
  useEffect(() => warmUpWhenIdle(() => agora.conversationList), [agora])

  const refresh = async () => {
    void groupGameLogic().getOutsideGameList({ isPreload: false })
    if (agora.appKey === '') showFailToast(S.current.serviceIsStillStarting)
    if (agora.appKey === '' || Math.abs(Date.now() - lastRefresh.current) <= minRefreshInterval) {
      return new Promise((resolve) => setTimeout(resolve, 1000))
    }
    lastRefresh.current = Date.now()
    await agora.refresh()
  }
  return (
    <RefreshableList className={styles.page} onRefresh={refresh}>
      <SearchGroupsField hintText={S.current.searchGroup} onChanged={(text) => agora.filterGroups(text)} />
      {!agora.isSearch && (
        <CommonErrorWidget>
          <GamesSection isWaiting={!isCounted} />
        </CommonErrorWidget>
      )}
      {isCounted ? (
        <>
          <header className={styles.head}>
            <SvgIcon name="group_chat_icon" size={22} />
            <h2>{S.current.chats}</h2>
            <CustomSingleSelect onChanged={(index) => agora.filterTargetGroups(filterOptions[index]!)} />
          </header>
          <ConversationList agora={agora} />
        </>
      ) : (
        <GroupListSkeleton />
      )}
    </RefreshableList>
  )
})

const ConversationList = observer(function Conversations({ agora }: { agora: AgoraLogic }) {
  const [comingZorvi] = useState(createPlaceholderZorviGroup)
  const { listLoaded, isSearch, filterType, searchKeyword, hasStorageFailed } = agora
  const kept = isSearch ? agora.searchIsarGroupList : agora.filterIsarGroupList
  const live = isSearch ? agora.searchConversationList : agora.filterConversationList
  if (!listLoaded && kept.length === 0 && !hasStorageFailed) return <GroupListSkeleton />

  const groups = listLoaded ? live : kept.map(({ groupAgoraId }) => agora.getGroup(groupAgoraId))
  // The filters leave the assistant's own chat out, but everybody wants to find it.
  const zorvi = agora.conversationList.find(({ isZorviGroup }) => isZorviGroup) ?? comingZorvi
  const first = filterType === 0 && agora.matchesSearch(zorvi.name) ? [zorvi] : []
  return (
    <>
      {/* Another choice is another list: its rows don't come from the places of this one's. */}
      <GroupList key={`${filterType} ${searchKeyword}`} agora={agora} groups={[...first, ...groups]} />
      {groups.length > 0 && groups.length <= 6 && !isSearch && (
        <ViewMoreButton isOfPlots={filterType === 2} />
      )}
      {groups.length === 0 && !(isSearch && first.length > 0) && (
        <GroupEmptyWidget
          isFiltered={isSearch || filterType !== 0}
          isFullPage={isSearch}
          hasLoadFailed={hasStorageFailed}
        />
      )}
    </>
  )
})

/** Few conversations leave room for more. */
const ViewMoreButton = observer(function ViewMore({ isOfPlots: isForPlots }: { isOfPlots: boolean }) {
  return (
    <TapHigh
      className={styles.viewMore}
      onTap={() => void gameCenter.open({ category: isForPlots ? 'script' : 'persona' })}
    >
      {isForPlots ? S.current.viewMorePlots : S.current.viewMoreCharacters}
      <SvgIcon name="chat_page_right_arrow" size={16} />
    </TapHigh>
  )
})

/** Keeps the place of the assistant's own chat while that is being made, at the first sign-in. */
function createPlaceholderZorviGroup(): GroupChat {
  const avatars = [svgUrl('ic_group_zovri_avatar')]
  return Object.assign(new GroupChat(''), { name: 'Zorvi', avatars, isZorviGroup: true })
}
