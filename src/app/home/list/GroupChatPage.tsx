import { observer } from 'mobx-react-lite'
import { useEffect, useRef, useState } from 'react'
import { prepareFirstConversation } from '../../../chat/prepareConversation'
import { showFailToast } from '../../../core/feedback/toastUtil'
import { GamesSection } from '../../../games/GamesSection'
import { groupGameLogic } from '../../../games/GroupGameLogic'
import type { AgoraLogic } from '../../../im/AgoraLogic'
import type { GroupFilter } from '../../../im/store/GroupStore'
import { storedGroups } from '../../../im/storedGroups'
import { S } from '../../../l10n/S'
import { GroupChat } from '../../../model/group/GroupChat'
import { gameCenter } from '../../../routes/pages'
import { picture } from '../../../ui/pictures/picture'
import { CommonErrorWidget } from '../../../ui/widgets/CommonErrorWidget'
import { CustomSingleSelect } from '../../../ui/widgets/CustomSingleSelect'
import { RefreshableList } from '../../../ui/widgets/lists/RefreshableList'
import { PictureIcon } from '../../../ui/widgets/PictureIcon'
import { SearchGroupsField } from '../../../ui/widgets/SearchGroupsField'
import { TapHigh } from '../../../ui/widgets/TapHigh'
import styles from './GroupChatPage.module.css'
import { GroupEmptyWidget } from './GroupEmptyWidget'
import { GroupList } from './GroupList'
import { WaitingRows } from './WaitingRows'

/** As the selector shows them. */
const filters: GroupFilter[] = [0, 2, 3]
/** Reading everything again more often than this finds nothing new. */
const refreshPause = 30_000
/** So long the games wait for the conversations, to know how much room these leave them. */
const patience = 10_000

/** The user's conversations, the heart of the home page. */
export const GroupChatPage = observer(function GroupChatPage({ agora }: { agora: AgoraLogic }) {
  const lastRefresh = useRef(0)
  const [isLate, setLate] = useState(false)
  useEffect(() => {
    const timer = setTimeout(() => setLate(true), patience)
    return () => clearTimeout(timer)
  }, [])
  const [hasStored] = useState(() => storedGroups.getFirstGroups(agora.agoraUserId).length > 0)
  // How many conversations there are says how much room the games have: what comes below waits for that.
  const isCounted = hasStored || agora.listLoaded || agora.hasStorageFailed || isLate
  useEffect(() => prepareFirstConversation(() => agora.conversationList), [agora])

  const refresh = async () => {
    void groupGameLogic().getOutsideGameList({ isPreload: false })
    if (agora.appKey === '') showFailToast(S.current.serviceIsStillStarting)
    if (agora.appKey === '' || Math.abs(Date.now() - lastRefresh.current) <= refreshPause) {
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
            <PictureIcon name="group_chat_icon" size={22} />
            <h2>{S.current.chats}</h2>
            <CustomSingleSelect onChanged={(index) => agora.filterTargetGroups(filters[index]!)} />
          </header>
          <Conversations agora={agora} />
        </>
      ) : (
        <WaitingRows />
      )}
    </RefreshableList>
  )
})

const Conversations = observer(function Conversations({ agora }: { agora: AgoraLogic }) {
  const [comingZorvi] = useState(newZorviGroup)
  const { listLoaded, isSearch, filterType, searchKeyword, hasStorageFailed } = agora
  const kept = isSearch ? agora.searchIsarGroupList : agora.filterIsarGroupList
  const live = isSearch ? agora.searchConversationList : agora.filterConversationList
  if (!listLoaded && kept.length === 0 && !hasStorageFailed) return <WaitingRows />

  const groups = listLoaded ? live : kept.map(({ groupAgoraId }) => agora.groupOf(groupAgoraId))
  // The filters leave the assistant's own chat out, but everybody wants to find it.
  const zorvi = agora.conversationList.find(({ isZorvi }) => isZorvi) ?? comingZorvi
  const first = filterType === 0 && agora.isFound(zorvi.name) ? [zorvi] : []
  return (
    <>
      {/* Another choice is another list: its rows don't come from the places of this one's. */}
      <GroupList key={`${filterType} ${searchKeyword}`} agora={agora} groups={[...first, ...groups]} />
      {groups.length > 0 && groups.length <= 6 && !isSearch && <ViewMore isOfPlots={filterType === 2} />}
      {groups.length === 0 && !(isSearch && first.length > 0) && (
        <GroupEmptyWidget
          isNarrowed={isSearch || filterType !== 0}
          isAlone={isSearch}
          hasFailed={hasStorageFailed}
        />
      )}
    </>
  )
})

/** Few conversations leave room for more. */
const ViewMore = observer(function ViewMore({ isOfPlots }: { isOfPlots: boolean }) {
  return (
    <TapHigh
      className={styles.viewMore}
      onTap={() => void gameCenter.open({ category: isOfPlots ? 'script' : 'persona' })}
    >
      {isOfPlots ? S.current.viewMorePlots : S.current.viewMoreCharacters}
      <PictureIcon name="chat_page_right_arrow" size={16} />
    </TapHigh>
  )
})

/** Keeps the place of the assistant's own chat while that is being made, at the first sign-in. */
function newZorviGroup(): GroupChat {
  const avatars = [picture('ic_group_zovri_avatar')]
  return Object.assign(new GroupChat(''), { name: 'Zorvi', avatars, isZorvi: true })
}
