import { useEffect, useState } from 'react'
import { eventBus } from '../../core/EventBus'
import { AgoraMessageEvent } from '../../core/events/AgoraMessageEvent'
import { MessageContentChanged } from '../../core/events/MessageContentChanged'
import { messageSummary, showsSender } from '../../model/message/messageSummary'
import { parseMessage } from '../../model/message/parseMessage'
import type { ImMessage } from '../../platform/im/ImClient'
import { senderName } from '../bubbles/frame/SenderName'
import { useConversation } from '../Conversation'
import styles from './MessageLiveRegion.module.css'

/** In milliseconds. An answer that has not grown for so long is read out. */
const streamEndDelay = 1500

/**
 * Lets a screen reader say what others have just written. The list itself would have it read out old messages, too,
 * whenever they are drawn.
 */
export function MessageLiveRegion() {
  const { group, userId } = useConversation()
  const [lines, setLines] = useState<readonly { id: string; text: string }[]>([])
  useEffect(() => {
    const growing = new Map<string, number>()
    const say = (message: ImMessage) => {
      growing.delete(message.id)
      const model = parseMessage(message)
      // What the assistant has just begun to make is heard when it comes.
      if (!model || model.body.kind === 'beginning' || model.getRoleEnum(userId) === 'me') return
      const words = messageSummary(model)
      if (!words) return
      const text = [showsSender(model) && senderName(model), words].filter(Boolean).join(': ')
      setLines((before) => [...before.slice(-4), { id: message.id, text }])
    }
    const wait = (message: ImMessage) => {
      clearTimeout(growing.get(message.id))
      growing.set(message.id, window.setTimeout(say, streamEndDelay, message))
    }
    const endings = [
      eventBus.on(AgoraMessageEvent, ({ message }) => {
        if (message.conversationId !== group.imGroupId) return
        if (parseMessage(message)?.streaming_type === 0) wait(message)
        else say(message)
      }),
      eventBus.on(MessageContentChanged, ({ message }) => {
        if (growing.has(message.id)) wait(message)
      }),
    ]
    return () => {
      for (const end of endings) end()
      for (const timer of growing.values()) clearTimeout(timer)
    }
  }, [group, userId])
  return (
    <div className={styles.words} role="log">
      {lines.map(({ id, text }) => (
        <p key={id} data-text={text} />
      ))}
    </div>
  )
}
