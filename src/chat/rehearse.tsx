import { type ReactNode, startTransition, useLayoutEffect } from 'react'
import { createRoot } from 'react-dom/client'
import { GroupChat } from '../model/group/GroupChat'
import { messagesPerScreen } from '../model/message/GroupMessaging'
import type { ImMessage } from '../platform/im/ImClient'
import { groupChatMessagePage } from '../routes/pages'
import { ChatScreenModel } from './ChatScreenModel'
import { ConversationView } from './GroupChatMessagePage'
import styles from './rehearse.module.css'

/**
 * Draws a conversation of these messages once where nobody sees it. The browser compiles most of the code for it only
 * then, which would keep whoever opens the first conversation waiting.
 */
export async function warmUpConversation(messages: readonly ImMessage[]): Promise<void> {
  if (groupChatMessagePage.isOpen) return
  // A group that isn't there: nothing happens to the real one's draft.
  const screen = new ChatScreenModel(Object.assign(new GroupChat(''), { name: ' ', memberCount: 3 }))
  screen.controller.history.addMessages(messages.slice(0, messagesPerScreen))

  const stage = document.createElement('div')
  stage.className = styles.stage!
  document.getElementById('phone')!.append(stage)
  const root = createRoot(stage)
  await new Promise<void>((resolve) => {
    const leave = () => {
      stage.getBoundingClientRect()
      stage.remove()
      resolve()
    }
    // In small steps, between which the phone answers to fingers.
    startTransition(() =>
      root.render(
        <NotifyAfterLayout done={leave}>
          <ConversationView screen={screen} />
        </NotifyAfterLayout>,
      ),
    )
  })
  root.unmount()
}

function NotifyAfterLayout({ done: onLayout, children }: { done: () => void; children: ReactNode }) {
  useLayoutEffect(onLayout, [onLayout])
  return children
}
