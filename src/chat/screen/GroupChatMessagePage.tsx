import { observer } from 'mobx-react-lite'
import { useEffect, useState } from 'react'
import { SubtitleStrip } from '../../calls/SubtitleStrip'
import { VoiceCallBanner } from '../../calls/VoiceCallBanner'
import { MessageComposer } from '../composer/MessageComposer'
import { ConversationContext } from './Conversation'
import { ConversationBar } from './ConversationBar'
import { ConversationScreen } from './ConversationScreen'
import styles from './GroupChatMessagePage.module.css'
import { MessageListView } from './list/MessageListView'
import { TaskBar } from './TaskBar'

interface Props {
  /** The messaging service's id of the group. */
  groupId: string
  /** The group's name, as far as whoever opens it knows. */
  parentGroupName: string
  /** The user's own chat with the assistant. */
  zorvi: boolean
}

/** People and the assistant talk. */
export const GroupChatMessagePage = observer(function GroupChatMessagePage(props: Props) {
  const [screen] = useState(() => new ConversationScreen(props.groupId, props.parentGroupName, props.zorvi))
  useEffect(() => {
    screen.open()
    return () => screen.close()
  }, [screen])

  return (
    <ConversationContext value={screen}>
      <div className={styles.page}>
        {/* biome-ignore lint/a11y: only puts away what the composer has opened */}
        <div className={styles.talk} onClick={() => screen.composer.dismiss()}>
          <ConversationBar screen={screen} />
          <VoiceCallBanner voice={screen.voice} onJoin={() => screen.joinCall()} />
          <MessageListView sections={screen.sections} scroll={screen.scroll} />
          <SubtitleStrip voice={screen.voice} />
          <TaskBar />
        </div>
        <MessageComposer />
      </div>
    </ConversationContext>
  )
})
