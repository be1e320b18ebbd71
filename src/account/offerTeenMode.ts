import { when } from 'mobx'
import { navigator } from '../core/navigator/Navigator'
import { locator } from '../core/ServiceLocator'
import { AgoraLogic } from '../im/AgoraLogic'
import { teenModeDialog } from '../routes/pages'
import { TeenModeLogic } from '../user/TeenModeLogic'

/** Whoever looks at the home page for so long isn't on the way to a conversation. */
const idleDelay = 1000

/** Once after a sign-in. It waits until the user has nothing else before them than the home page with their groups. */
export async function offerTeenMode(): Promise<void> {
  const logic = locator.put(TeenModeLogic, () => new TeenModeLogic())
  const isHome = () =>
    navigator.top?.name === '/MainTabPage' && locator.maybeFind(AgoraLogic)?.listLoaded === true
  do {
    await when(isHome)
    await new Promise((resolve) => setTimeout(resolve, idleDelay))
  } while (!isHome())
  // Meanwhile the user may have signed out, and somebody else in.
  if (logic.isShowTeenModeGuide || locator.maybeFind(TeenModeLogic) !== logic) return
  void teenModeDialog.open({ status: 'enable' })
  logic.isShowTeenModeGuide = true
}
