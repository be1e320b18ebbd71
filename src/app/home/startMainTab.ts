/*
 * Sets up and runs the services behind the main tab. `registerMainTab` has to come first, because
 * `startMainTab` looks up what it registers. Starting then goes in two steps: messaging and the
 * default page at once, everything else when the browser is idle. The returned function undoes
 * whatever is still pending or listening.
 */
import { LocationInfoUtil } from '../../core/LocationInfoUtil'
import { locator } from '../../core/ServiceLocator'
import { InviteMemberController } from '../../groups/InviteMemberController'
import { AgoraLogic } from '../../im/AgoraLogic'
import { MessagingStart } from '../../im/MessagingStart'
import { GlobalNetUtils } from '../../membership/GlobalNetUtils'
import { appLifecycle } from '../../platform/lifecycle/appLifecycle'
import { RolesLogic } from '../session/RolesLogic'
import { startHomeServices } from '../session/startHomeServices'
import { DraftStatusService } from './DraftStatusService'
import { GroupTaskLogic } from './GroupTaskLogic'
import { MainTabLogic } from './MainTabLogic'

/** Nobody recognises speech yet. */
const speech = { initializeRecognizer: async () => false }

/** What the views of the main tab page find. */
export function registerMainTab(): void {
  startHomeServices()
  locator.put(RolesLogic, () => new RolesLogic(speech))
  locator.put(MainTabLogic, () => new MainTabLogic())
  locator.put(GroupTaskLogic, () => new GroupTaskLogic())
  locator.put(InviteMemberController, () => new InviteMemberController())
  locator.put(DraftStatusService, () => new DraftStatusService())
  locator.put(AgoraLogic, () => new AgoraLogic())
}

/** Once for everybody who signs in: first the messages, then what nobody waits for. Returns the way to end it. */
export function startMainTab(): () => void {
  const messaging = new MessagingStart(locator.find(RolesLogic))
  // Isn't awaited, so the default page opens without waiting for messaging.
  void messaging.initAgora()
  const mainTab = locator.find(MainTabLogic)
  mainTab.jumpToDefaultPage()

  // Runs after 3 seconds at the latest, even if the browser never becomes idle. None of the calls
  // is awaited, so a slow one doesn't hold up the next.
  const idle = requestIdleCallback(
    () => {
      const members = locator.find(InviteMemberController)
      void members.groupChat_roles()
      void members.set_time_zone()
      void mainTab.initializeUserGameImage()
      void locator.find(GroupTaskLogic).loadTasks()
      void locator.find(DraftStatusService).syncOnAppStart()
      void GlobalNetUtils.onRequestSubscribeConfig()
      void LocationInfoUtil.checkUpdateLocation()
    },
    { timeout: 3000 },
  )
  const stopObserving = appLifecycle.observe((state) => {
    if (state === 'resumed') void LocationInfoUtil.checkUpdateLocation()
  })
  return () => {
    // Matters if the end comes before the idle callback has run: it would otherwise still start
    // its work. Afterwards it has no effect.
    cancelIdleCallback(idle)
    stopObserving()
    messaging.stop()
  }
}
