import { type ReactNode, startTransition, useLayoutEffect } from 'react'
import { createRoot } from 'react-dom/client'
import { screenful } from '../conversation/controller/History'
import { locator } from '../core/ServiceLocator'
import { GroupChat } from '../model/group/GroupChat'
import type { ImGroupId } from '../model/group/ids'
import { GroupMessaging } from '../model/message/GroupMessaging'
import { groupChatMessagePage } from '../routes/pages'
import { ConversationScreen } from './ConversationScreen'
import { ConversationView } from './GroupChatMessagePage'
import styles from './rehearse.module.css'

/**
 * Draws the newest messages of a group once where nobody sees them. The browser compiles most of the code for it only
 * then, which would keep whoever opens the first conversation waiting.
 */
export async function rehearse(imGroupId: ImGroupId): Promise<void> {
  const page = await locator.maybeFind(GroupMessaging)?.fetchHistoryMessages(undefined, imGroupId)
  if (!page || groupChatMessagePage.isOpen) return
  // A group that isn't there: nothing happens to the real one's draft.
  const screen = new ConversationScreen(Object.assign(new GroupChat(''), { name: ' ', memberCount: 3 }))
  screen.controller.history.list(page.items.slice(0, screenful))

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
        <Once done={leave}>
          <ConversationView screen={screen} />
        </Once>,
      ),
    )
  })
  root.unmount()
}

function Once({ done, children }: { done: () => void; children: ReactNode }) {
  useLayoutEffect(done, [done])
  return children
}
