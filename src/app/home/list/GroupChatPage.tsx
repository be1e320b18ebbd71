import { observer } from 'mobx-react-lite'
import { useEffect, useRef, useState } from 'react'
import { warmUpChatPageWhenIdle } from '../../../chat/prerenderChat'
import { showFailToast } from '../../../core/feedback/toastUtil'
import { GamesSection } from '../../../games/GamesSection'
import { groupGameLogic } from '../../../games/GroupGameLogic'
import type { AgoraLogic } from '../../../im/AgoraLogic'
import { type GroupFilter, groupFilter } from '../../../im/store/GroupStore'
import { storedChatListState } from '../../../im/storedChatListState'
import { S } from '../../../l10n/S'
import { GroupChat } from '../../../model/group/GroupChat'
import { gameCatalogPage } from '../../../routes/pages'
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

/** In the order of the selector's options. */
const filterOptions: GroupFilter[] = [groupFilter.all, groupFilter.plots, groupFilter.characters]
/** Pulling to refresh more often than this doesn't reload the chats, in ms. */
const minRefreshInterval = 30_000
/** How long the layout waits for the number of chats, in ms. */
const conversationsTimeout = 10_000

/** The list of chats on the home page, with the search field and the games above it. */
export const GroupChatPage = observer(function GroupChatPage({ agora }: { agora: AgoraLogic }) {
  const lastRefresh = useRef(0)
  const [hasTimedOut, setTimedOut] = useState(false)
  useEffect(() => {
    const timer = setTimeout(() => setTimedOut(true), conversationsTimeout)
    return () => clearTimeout(timer)
  }, [])
  const [hasStoredGroups] = useState(() => storedChatListState.getTopGroupIds(agora.agoraUserId).length > 0)
  // The number of chats determines whether the games get one or two rows, so everything below them waits for it.
  const isChatCountKnown = hasStoredGroups || agora.listLoaded || agora.hasStorageFailed || hasTimedOut
  useEffect(() => warmUpChatPageWhenIdle(() => agora.conversationList), [agora])

  const refresh = async () => {
    void groupGameLogic().getOutsideGameList({ isPreload: false })
    const isClientStarting = agora.appKey === ''
    const wasJustRefreshed = Math.abs(Date.now() - lastRefresh.current) <= minRefreshInterval
    if (isClientStarting) showFailToast(S.current.serviceIsStillStarting)
    if (isClientStarting || wasJustRefreshed) {
      // Shows the loading indicator for a moment.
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
          <GamesSection isWaiting={!isChatCountKnown} />
        </CommonErrorWidget>
      )}
      {isChatCountKnown ? (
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

const ConversationList = observer(function ConversationList({ agora }: { agora: AgoraLogic }) {
  const [placeholderZorviGroup] = useState(createPlaceholderZorviGroup)
  const { listLoaded, isSearch, filterType, searchKeyword, hasStorageFailed } = agora
  const cachedGroups = isSearch ? agora.searchIsarGroupList : agora.filterIsarGroupList
  const liveGroups = isSearch ? agora.searchConversationList : agora.filterConversationList
  if (!listLoaded && cachedGroups.length === 0 && !hasStorageFailed) return <GroupListSkeleton />

  const groups = listLoaded
    ? liveGroups
    : cachedGroups.map(({ groupAgoraId }) => agora.getGroup(groupAgoraId))
  // The filters exclude the chat with the assistant, so add it here, at the top.
  const zorvi = agora.conversationList.find(({ isZorviGroup }) => isZorviGroup) ?? placeholderZorviGroup
  const isZorviListed = filterType === groupFilter.all && agora.matchesSearch(zorvi.name)
  const zorviGroups = isZorviListed ? [zorvi] : []
  const hasFewGroups = groups.length > 0 && groups.length <= 6
  const hasFoundOnlyZorvi = groups.length === 0 && isSearch && isZorviListed
  return (
    <>
      {/* The key keeps the rows from moving to their new positions when the filter or the search changes. */}
      <GroupList key={`${filterType} ${searchKeyword}`} agora={agora} groups={[...zorviGroups, ...groups]} />
      {hasFewGroups && !isSearch && <ViewMoreButton isForPlots={filterType === groupFilter.plots} />}
      {groups.length === 0 && !hasFoundOnlyZorvi && (
        <GroupEmptyWidget
          isFiltered={isSearch || filterType !== groupFilter.all}
          isFullPage={isSearch}
          hasLoadFailed={hasStorageFailed}
        />
      )}
    </>
  )
})

/** Link to more plots or characters. Only shown below a short list. */
const ViewMoreButton = observer(function ViewMoreButton({ isForPlots }: { isForPlots: boolean }) {
  return (
    <TapHigh
      className={styles.viewMore}
      onTap={() => void gameCatalogPage.open({ category: isForPlots ? 'script' : 'persona' })}
    >
      {isForPlots ? S.current.viewMorePlots : S.current.viewMoreCharacters}
      <SvgIcon name="chat_page_right_arrow" size={16} />
    </TapHigh>
  )
})

/** Placeholder for the chat with the assistant, while the back end creates it at the first sign-in. */
function createPlaceholderZorviGroup(): GroupChat {
  const avatars = [svgUrl('ic_group_zovri_avatar')]
  return Object.assign(new GroupChat(''), { name: 'Zorvi', avatars, isZorviGroup: true })
}
