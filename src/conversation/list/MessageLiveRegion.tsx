import { useEffect, useState } from 'react'
import { eventBus } from '../../core/EventBus'
import { AgoraMessageEvent } from '../../core/events/AgoraMessageEvent'
import { MessageUpdated } from '../../core/events/MessageUpdated'
import { messageSummary, summaryNeedsSender } from '../../model/message/messageSummary'
import { parseMessage } from '../../model/message/parseMessage'
import type { ImMessage } from '../../platform/im/ImClient'
import { senderName } from '../bubbles/frame/SenderName'
import { useConversation } from '../Conversation'
import styles from './MessageLiveRegion.module.css'

/** A streamed answer that hasn't grown for this long is announced, in ms. */
const streamEndDelay = 1500

/**
 * Live region that announces new messages of others to screen readers. The message list can't be one, because old
 * messages would be announced whenever they are rendered.
 */
export function MessageLiveRegion() {
  const { group, userId } = useConversation()
  const [lines, setLines] = useState<readonly { id: string; text: string }[]>([])
  useEffect(() => {
    const streamTimers = new Map<string, number>()
    const announce = (message: ImMessage) => {
      streamTimers.delete(message.id)
      const model = parseMessage(message)
      // A task that the assistant has just started is announced when its result arrives.
      if (!model || model.body.kind === 'taskStarted' || model.getRoleEnum(userId) === 'me') return
      const summary = messageSummary(model)
      if (!summary) return
      const text = [summaryNeedsSender(model) && senderName(model), summary].filter(Boolean).join(': ')
      setLines((before) => [...before.slice(-4), { id: message.id, text }])
    }
    const announceLater = (message: ImMessage) => {
      clearTimeout(streamTimers.get(message.id))
      streamTimers.set(message.id, window.setTimeout(announce, streamEndDelay, message))
    }
    const disposers = [
      eventBus.on(AgoraMessageEvent, ({ message }) => {
        if (message.conversationId !== group.imGroupId) return
        if (parseMessage(message)?.streaming_type === 0) announceLater(message)
        else announce(message)
      }),
      eventBus.on(MessageUpdated, ({ message }) => {
        if (streamTimers.has(message.id)) announceLater(message)
      }),
    ]
    return () => {
      for (const dispose of disposers) dispose()
      for (const timer of streamTimers.values()) clearTimeout(timer)
    }
  }, [group, userId])
  return (
    <div className={styles.announcement} role="log">
      {lines.map(({ id, text }) => (
        <p key={id} data-text={text} />
      ))}
    </div>
  )
}
