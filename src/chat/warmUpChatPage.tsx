import { type ReactNode, startTransition, useLayoutEffect } from 'react'
import { createRoot } from 'react-dom/client'
import { GroupChat } from '../model/group/GroupChat'
import { messagesPerScreen } from '../model/message/GroupMessaging'
import type { ImMessage } from '../platform/im/ImClient'
import { chatPage } from '../routes/pages'
import { ChatScreenModel } from './ChatScreenModel'
import { ChatView } from './GroupChatMessagePage'
import styles from './warmUpChatPage.module.css'

/**
 * Renders a chat with these messages off-screen once. The browser compiles most of the code only when it first runs,
 * which would delay the first chat that the user opens.
 */
export async function warmUpChatPage(messages: readonly ImMessage[]): Promise<void> {
  if (chatPage.isOpen) return
  // A group without an id, so that no real draft gets changed.
  const screen = new ChatScreenModel(Object.assign(new GroupChat(''), { name: ' ', memberCount: 3 }))
  screen.controller.history.addMessages(messages.slice(0, messagesPerScreen))

  const stage = document.createElement('div')
  stage.className = styles.stage!
  document.getElementById('phone')!.append(stage)
  const root = createRoot(stage)
  await new Promise<void>((resolve) => {
    const finish = () => {
      // Forces a layout, to warm that up as well.
      stage.getBoundingClientRect()
      stage.remove()
      resolve()
    }
    // A transition renders in small steps, so the app stays responsive.
    startTransition(() =>
      root.render(
        <NotifyAfterLayout onLayout={finish}>
          <ChatView screen={screen} />
        </NotifyAfterLayout>,
      ),
    )
  })
  root.unmount()
}

function NotifyAfterLayout({ onLayout, children }: { onLayout: () => void; children: ReactNode }) {
  useLayoutEffect(onLayout, [onLayout])
  return children
}
