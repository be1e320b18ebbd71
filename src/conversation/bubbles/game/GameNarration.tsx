import { observer } from 'mobx-react-lite'
import { type CSSProperties, useState } from 'react'
import { GroupAssistantActionType } from '../../../model/message/GroupAssistantActionType'
import type { GroupChatMessageModel } from '../../../model/message/GroupChatMessageModel'
import { Markdown } from '../../../ui/markdown/Markdown'
import { SvgIcon } from '../../../ui/widgets/SvgIcon'
import { VoiceWidget } from '../../../voice/VoiceWidget'
import { useConversation } from '../../Conversation'
import type { BubbleProps } from '../frame/BubbleProps'
import { openMessageMenu } from '../frame/bubbleActions'
import { useLongPressMenu } from '../frame/useLongPressMenu'
import styles from './GameNarration.module.css'
import { GameReplyForMe } from './GameReplyForMe'

/** A text that has just come appears as fast as somebody reads it out in a hurry. */
function useTextReveal({ content }: GroupChatMessageModel, isArriving: boolean | undefined) {
  const [wasArriving] = useState(isArriving)
  if (!wasArriving) return {}
  const time = Math.min(3200, 500 + content.length * 12)
  return { 'data-arriving': true, style: { '--time': `${time}ms` } as CSSProperties }
}

/** The story tells itself. */
export const GameNarratorItem = observer(function GameNarratorItem({ message }: BubbleProps) {
  const { game } = useConversation()
  const arrival = useTextReveal(message, game?.shouldAnimateIn(message))
  return (
    <div className={styles.row}>
      <div className={styles.narrator}>
        <SvgIcon name="game_narrator_tips" size={20} className={styles.mark} />
        <div className={styles.text} {...arrival}>
          <Markdown text={message.content} />
        </div>
        {message.voice?.uri && <VoiceWidget key={message.voice.uri} voice={message.voice} />}
      </div>
      <GameReplyForMe message={message} />
    </div>
  )
})

/** Somebody in the story calls for attention. */
export const GameNpcItem = observer(function GameNpcItem({ message }: BubbleProps) {
  const { game } = useConversation()
  const arrival = useTextReveal(message, game?.shouldAnimateIn(message))
  return (
    <div className={styles.character}>
      <p className={styles.text} {...arrival}>
        {message.content}
      </p>
    </div>
  )
})

/** A chapter, or the whole game, begins. The first line is its name when there are more. */
export const GameIntroduceItem = observer(function GameIntroduceItem({ message }: BubbleProps) {
  const conversation = useConversation()
  const arrival = useTextReveal(message, conversation.game?.shouldAnimateIn(message))
  const isFixed = message.assistant_action_type === GroupAssistantActionType.templateStart
  const hold = useLongPressMenu(
    isFixed ? undefined : (card) => void openMessageMenu(card, message, conversation),
  )
  const [first = '', ...rest] = message.content.split('\n')
  const hasTitle = rest.length > 0 && first.length < 60
  return (
    <div className={styles.row}>
      <section className={styles.introduction} {...hold}>
        {hasTitle && <h2>{first}</h2>}
        <div className={styles.text} {...arrival}>
          <Markdown text={hasTitle ? rest.join('\n') : message.content} />
        </div>
        {message.voice?.uri && <VoiceWidget key={message.voice.uri} voice={message.voice} />}
      </section>
    </div>
  )
})
