import { when } from 'mobx'
import { navigator } from '../core/navigator/Navigator'
import { locator } from '../core/ServiceLocator'
import { AgoraLogic } from '../im/AgoraLogic'
import { teenModeDialog } from '../routes/pages'
import { TeenModeLogic } from '../user/TeenModeLogic'

/** A user who stays on the home page this long, in ms, isn't about to open a chat. */
const idleDelay = 1000

/** Offers teen mode once after signing in. Waits until the user stays on the home page and the chats have loaded. */
export async function offerTeenModeWhenIdle(): Promise<void> {
  const logic = locator.put(TeenModeLogic, () => new TeenModeLogic())
  const isOnLoadedHomePage = () =>
    navigator.top?.name === '/MainTabPage' && locator.maybeFind(AgoraLogic)?.listLoaded === true
  do {
    await when(isOnLoadedHomePage)
    await new Promise((resolve) => setTimeout(resolve, idleDelay))
  } while (!isOnLoadedHomePage())
  const hasSessionEnded = locator.maybeFind(TeenModeLogic) !== logic
  if (logic.isShowTeenModeGuide || logic.isOpen || hasSessionEnded) return
  void teenModeDialog.open({ status: 'enable' })
  logic.isShowTeenModeGuide = true
}
