/*
 * Joins a chat's model to its life cycle and lays out the page. `GroupChatMessagePage` creates the
 * model and opens or closes it, and `ChatView` only renders it. While prerendering, the model just
 * lists prefetched messages; once the page is really shown, the same model is opened, and it is
 * closed on unmount.
 */
import { observer } from 'mobx-react-lite'
import { useEffect, useState } from 'react'
import { SubtitleStrip } from '../calls/SubtitleStrip'
import { VoiceCallBanner } from '../calls/VoiceCallBanner'
import { ConversationContext } from '../conversation/Conversation'
import { MessageComposer } from '../conversation/composer/MessageComposer'
import { MessageListView } from '../conversation/list/MessageListView'
import { useIsPrerendering } from '../core/navigator/useIsPrerendering'
import { useOwnRoute } from '../core/navigator/useOwnRoute'
import { RunningGamesPill } from '../games/RunningGamesPill'
import type { GroupChat } from '../model/group/GroupChat'
import { CommonErrorWidget } from '../ui/widgets/CommonErrorWidget'
import { ChatHeader } from './ChatHeader'
import { ChatScreenModel } from './ChatScreenModel'
import styles from './GroupChatMessagePage.module.css'
import { RunningTasksBar } from './RunningTasksBar'

/** A chat between the members of a group and the assistant. */
export const GroupChatMessagePage = observer(function GroupChatMessagePage({ group }: { group: GroupChat }) {
  const page = useOwnRoute()
  // The initializer runs once per mount, so the model survives re-renders. A different `group`
  // prop would not replace it; that takes a new mount.
  const [screen] = useState(() => new ChatScreenModel(group, page))
  const isPrerendering = useIsPrerendering()
  useEffect(() => {
    // `return void` hands React no cleanup, which fits because nothing has been opened yet. When
    // prerendering ends, the changed dependency runs the effect again and gets to `open`.
    if (isPrerendering) return void screen.showPrefetchedMessages()
    screen.open()
    return () => screen.close()
  }, [screen, isPrerendering])

  return <ChatView screen={screen} />
})

/** The page without its life cycle. `warmUpChatPage` also renders it off-screen. */
export const ChatView = observer(function ChatView({ screen }: { screen: ChatScreenModel }) {
  const { group } = screen
  // The screen is also the context value, which is how `RunningTasksBar` gets its controller and
  // group without props. The composer stays outside the capturing element, so taps on it don't
  // dismiss it.
  return (
    <ConversationContext value={screen}>
      <div className={styles.page}>
        {/* Closes the composer's menu and the keyboard. Capture, because photos and cards stop propagation. */}
        <div className={styles.aboveComposer} onClickCapture={() => screen.composer.dismiss()}>
          <CommonErrorWidget resetKey={group}>
            <ChatHeader screen={screen} />
          </CommonErrorWidget>
          <CommonErrorWidget>
            <RunningGamesPill games={screen.games} />
          </CommonErrorWidget>
          <CommonErrorWidget>
            <VoiceCallBanner
              groupCallStatus={screen.groupCallStatus}
              onJoin={() => void screen.calls.startOrJoinCall(group)}
            />
          </CommonErrorWidget>
          <MessageListView chunks={screen.chunks} scroller={screen.scroller} />
          <CommonErrorWidget>
            <SubtitleStrip groupCallStatus={screen.groupCallStatus} />
          </CommonErrorWidget>
          <CommonErrorWidget>
            <RunningTasksBar />
          </CommonErrorWidget>
        </div>
        <CommonErrorWidget>
          <MessageComposer />
        </CommonErrorWidget>
      </div>
    </ConversationContext>
  )
})
