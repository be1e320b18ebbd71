import { observer } from 'mobx-react-lite'
import { useEffect, useState } from 'react'
import { SubtitleStrip } from '../calls/SubtitleStrip'
import { VoiceCallBanner } from '../calls/VoiceCallBanner'
import { ConversationContext } from '../conversation/Conversation'
import { MessageComposer } from '../conversation/composer/MessageComposer'
import { MessageListView } from '../conversation/list/MessageListView'
import { useIsOpen } from '../core/navigator/useIsOpen'
import { useOwnRoute } from '../core/navigator/useOwnRoute'
import { RunningGamesPill } from '../games/RunningGamesPill'
import type { GroupChat } from '../model/group/GroupChat'
import { CommonErrorWidget } from '../ui/widgets/CommonErrorWidget'
import { ChatScreenModel } from './ChatScreenModel'
import { ConversationHeader } from './ConversationHeader'
import styles from './GroupChatMessagePage.module.css'
import { TaskBar } from './TaskBar'

/** People and the assistant talk. */
export const GroupChatMessagePage = observer(function GroupChatMessagePage({ group }: { group: GroupChat }) {
  const page = useOwnRoute()
  const [screen] = useState(() => new ChatScreenModel(group, page))
  const isOpen = useIsOpen()
  useEffect(() => {
    if (!isOpen) return void screen.showPrefetchedMessages()
    screen.open()
    return () => screen.close()
  }, [screen, isOpen])

  return <ConversationView screen={screen} />
})

/** All of the page that is seen. */
export const ConversationView = observer(function ConversationView({ screen }: { screen: ChatScreenModel }) {
  const { group } = screen
  return (
    <ConversationContext value={screen}>
      <div className={styles.page}>
        {/* Puts away what the composer has opened; photos and cards keep their taps to themselves */}
        <div className={styles.talk} onClickCapture={() => screen.composer.dismiss()}>
          <CommonErrorWidget resetKey={group}>
            <ConversationHeader screen={screen} />
          </CommonErrorWidget>
          <CommonErrorWidget>
            <RunningGamesPill games={screen.games} />
          </CommonErrorWidget>
          <CommonErrorWidget>
            <VoiceCallBanner
              groupCallStatus={screen.voice}
              onJoin={() => void screen.calls.startOrJoinCall(group)}
            />
          </CommonErrorWidget>
          <MessageListView sections={screen.sections} scroller={screen.scroller} />
          <CommonErrorWidget>
            <SubtitleStrip voice={screen.voice} />
          </CommonErrorWidget>
          <CommonErrorWidget>
            <TaskBar />
          </CommonErrorWidget>
        </div>
        <CommonErrorWidget>
          <MessageComposer />
        </CommonErrorWidget>
      </div>
    </ConversationContext>
  )
})
