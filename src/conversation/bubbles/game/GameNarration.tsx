/*
 * Renders the text of a story: narration, lines of characters and introductions. If the game wants
 * a message animated when its element mounts, useTextReveal supplies an attribute and a duration
 * for the stylesheet, and otherwise adds nothing. Narration and introductions get a voice player
 * if the message has a voice. Introductions can also have a title and, except at the start of a
 * template, a menu on a long press.
 */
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

/** Reveals the text of a new message gradually, about as fast as someone reads it aloud in a hurry. */
function useTextReveal({ content }: GroupChatMessageModel, isNew: boolean | undefined) {
  // Keeps the answer from the first render. If the game later stops calling the message new, a
  // re-render doesn't break off the reveal.
  const [wasNew] = useState(isNew)
  if (!wasNew) return {}
  // 100 characters take 500 + 1200 = 1700 ms. From 225 characters on the cap of 3200 ms applies,
  // so longer texts are revealed at a faster pace.
  const revealDuration = Math.min(3200, 500 + content.length * 12)
  return { 'data-arriving': true, style: { '--time': `${revealDuration}ms` } as CSSProperties }
}

/** Text by the narrator. */
export const GameNarratorItem = observer(function GameNarratorItem({ message }: BubbleProps) {
  const { game } = useConversation()
  const revealProps = useTextReveal(message, game?.shouldAnimateIn(message))
  return (
    <div className={styles.row}>
      <div className={styles.narrator}>
        <SvgIcon name="game_narrator_tips" size={20} className={styles.mark} />
        <div className={styles.text} {...revealProps}>
          <Markdown text={message.content} />
        </div>
        {message.voice?.uri && <VoiceWidget key={message.voice.uri} voice={message.voice} />}
      </div>
      <GameReplyForMe message={message} />
    </div>
  )
})

/** A character in the story addresses the player. */
export const GameNpcItem = observer(function GameNpcItem({ message }: BubbleProps) {
  const { game } = useConversation()
  const revealProps = useTextReveal(message, game?.shouldAnimateIn(message))
  return (
    <div className={styles.character}>
      <p className={styles.text} {...revealProps}>
        {message.content}
      </p>
    </div>
  )
})

/** Introduction of a game or a chapter. If there are several lines, the first one is the title. */
export const GameIntroduceItem = observer(function GameIntroduceItem({ message }: BubbleProps) {
  const conversation = useConversation()
  const revealProps = useTextReveal(message, conversation.game?.shouldAnimateIn(message))
  const isTemplateStart = message.assistant_action_type === GroupAssistantActionType.templateStart
  // Without a function to call, the hook sets no tabIndex, so the card at the start of a template
  // can't be focused by keyboard either.
  const longPressProps = useLongPressMenu(
    isTemplateStart ? undefined : (card) => void openMessageMenu(card, message, conversation),
  )
  const [first = '', ...rest] = message.content.split('\n')
  // A single line, or a first line of 60 characters or more, stays in the text, so that a long
  // opening paragraph doesn't turn into a heading.
  const hasTitle = rest.length > 0 && first.length < 60
  return (
    <div className={styles.row}>
      <section className={styles.introduction} {...longPressProps}>
        {hasTitle && <h2>{first}</h2>}
        <div className={styles.text} {...revealProps}>
          <Markdown text={hasTitle ? rest.join('\n') : message.content} />
        </div>
        {message.voice?.uri && <VoiceWidget key={message.voice.uri} voice={message.voice} />}
      </section>
    </div>
  )
})
