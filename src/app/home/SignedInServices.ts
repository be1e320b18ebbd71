import { reaction, when } from 'mobx'
import { mineInfoPage } from '../../account/pages'
import { RtcLogic } from '../../calls/RtcLogic'
import { ask } from '../../core/api/ask'
import { eventBus } from '../../core/EventBus'
import { HideQRGuideEvent } from '../../core/events/HideQRGuideEvent'
import { InsufficientCreditsEvent } from '../../core/events/InsufficientCreditsEvent'
import { locator } from '../../core/ServiceLocator'
import { session } from '../../core/Session'
import { StorageService } from '../../core/StorageService'
import { TutorialService } from '../../core/TutorialService'
import { groupGameLogic } from '../../games/GroupGameLogic'
import { InviteMemberController } from '../../groups/InviteMemberController'
import { AgoraLogic } from '../../im/AgoraLogic'
import { MessagingBootstrap } from '../../im/MessagingBootstrap'
import { storedGroups } from '../../im/storedGroups'
import { GlobalAppLinkUtils } from '../../links/GlobalAppLinkUtils'
import { InsufficientCreditsDialog } from '../../membership/insufficientCreditsDialog'
import { createDefaultGame } from '../../model/game/gameCalls'
import { fileCache } from '../../platform/files/FileCache'
import { appLifecycle } from '../../platform/lifecycle/appLifecycle'
import { withTimeout } from '../../platform/withTimeout'
import { gameCenter, invitePeoplePage } from '../../routes/pages'
import { openDatabaseErrorDialog } from '../../ui/dialogs/openDatabaseErrorDialog'
import { whenIdleAndNotScrolling } from '../../ui/screen/whenIdleAndNotScrolling'
import { completePendingPurchases } from '../../user/plan/completePendingPurchases'
import { GlobalNetUtils } from '../../user/plan/GlobalNetUtils'
import { fetchUserGameCharacter } from '../../user/userGameCharacter'
import { BlueToothManager } from '../../voice/BlueToothManager'
import { LocationInfoUtil } from '../session/LocationInfoUtil'
import { RolesLogic } from '../session/RolesLogic'
import { registerUserServices } from '../session/registerUserServices'
import { DraftStatusService } from './DraftStatusService'
import { GroupTaskLogic } from './GroupTaskLogic'
import { MainTabLogic } from './MainTabLogic'

/** For the groups that are on this phone, before the home page is drawn without them. */
const storedGroupsTimeout = 400

/** Its code comes when the phone has nothing better to do. */
const lazySpeechManager = {
  async initializeRecognizer(region: string, subscriptionKey: string): Promise<boolean> {
    await new Promise((resolve) => requestIdleCallback(resolve))
    const { AzureSpeechManager } = await import('../../voice/AzureSpeechManager')
    return AzureSpeechManager.instance.initializeRecognizer(region, subscriptionKey)
  },
}

/** Runs from the moment that somebody is known to be signed in, before the first page is drawn, to the sign-out. */
export class SignedInServices {
  private disposers: (() => void)[] = []

  /** First the messages, then what nobody waits for. */
  onInit(): void {
    registerUserServices()
    // The cache of pictures takes its time to start, and the list will want it.
    void fileCache.preload(locator.find(StorageService).getUserInfoData().avatarUrl ?? '')
    const roles = locator.put(RolesLogic, () => new RolesLogic(lazySpeechManager))
    const agora = locator.put(AgoraLogic, () => new AgoraLogic())
    const calls = locator.put(RtcLogic, () => new RtcLogic())
    const messaging = new MessagingBootstrap(roles)
    void messaging.initAgora()

    let gamesAsked: Promise<boolean> | undefined
    const loadGames = () => {
      gamesAsked = groupGameLogic().getOutsideGameList()
    }
    /** The app may have been opened where there was no network. */
    const catchUp = async () => {
      // At most starts the answers are on their way.
      const areGamesKnown = await gamesAsked
      if (!calls.features) void calls.getFeatureAccess()
      if (areGamesKnown === false) loadGames()
    }
    locator.put(MainTabLogic, () => new MainTabLogic()).jumpToDefaultPage()
    locator.put(GroupTaskLogic, () => new GroupTaskLogic())
    const hasLink = GlobalAppLinkUtils.pendingLink !== undefined
    GlobalAppLinkUtils.onInitHandleAppLinks()
    let stopWaiting = () => {}
    const others = setTimeout(() => {
      stopWaiting = whenIdleAndNotScrolling(() => this.startDeferredServices(hasLink))
    }, 2000)
    this.disposers = [
      () => GlobalAppLinkUtils.onSignedOut(),
      () => messaging.stop(),
      () => clearTimeout(others),
      () => stopWaiting(),
      when(() => agora.hasStorageFailed, openDatabaseErrorDialog),
      reaction(
        () => calls.features,
        (features) => features && roles.updateFeatures(features),
      ),
      reaction(
        () => agora.loginState === '',
        (isConnected) => void (isConnected && catchUp()),
      ),
      eventBus.on(
        InsufficientCreditsEvent,
        ({ scene, estimatedCredits }) => void InsufficientCreditsDialog.show(scene, estimatedCredits),
      ),
      // The home page shows those of the last time with the first groups.
      when(() => agora.listLoaded, loadGames, { timeout: storedGroupsTimeout, onError: loadGames }),
      eventBus.on(HideQRGuideEvent, () => TutorialService.markTutorialAsShown('guideOverlay')),
      appLifecycle.observe((state) => {
        if (state === 'paused') return
        void LocationInfoUtil.checkUpdateLocation()
        // The user may have read, pinned or deleted conversations in another tab.
        if (agora.listLoaded) void agora.refresh()
      }),
    ]
  }

  onClose(): void {
    for (const end of this.disposers) end()
  }

  /** Settled when the groups that are on this phone can be shown, or when that takes too long. */
  async waitForStoredGroups(): Promise<void> {
    const agora = locator.maybeFind(AgoraLogic)
    if (!agora || !storedGroups.getHasSync(agora.agoraUserId)) return
    await when(() => agora.listLoaded, { timeout: storedGroupsTimeout }).catch(() => {})
    const first = agora.filterConversationList.slice(0, 12)
    const avatars = first.flatMap((group) => group.avatars)
    const photos = avatars.filter((address) => !address.startsWith('/pictures/'))
    await withTimeout(150, Promise.all(photos.map((address) => fileCache.preload(address))))
  }

  private startDeferredServices(hasLink: boolean): void {
    // The home page leads there; each would open empty while its code comes.
    for (const page of [mineInfoPage, invitePeoplePage, gameCenter]) page.preload()
    const members = locator.put(InviteMemberController, () => new InviteMemberController())
    void members.groupChat_roles()
    void members.set_time_zone()
    void locator.find(MainTabLogic).initializeUserGameImage().then(fetchUserGameCharacter)
    void locator.find(GroupTaskLogic).loadTasks()
    // Some of the last time may not have gone out.
    void import('../../conversation/reactions/MessageLikeController').then(
      ({ MessageLikeController }) => MessageLikeController.instance,
    )
    void locator.put(DraftStatusService, () => new DraftStatusService()).syncOnAppStart()
    void locator.put(BlueToothManager, () => new BlueToothManager()).initializeBluetooth()
    void ask(createDefaultGame, {})
    void groupGameLogic().getGameTopic()
    void GlobalNetUtils.onRequestSubscribeConfig()
    void completePendingPurchases()
    // Whoever has come by a link wants to go where it leads.
    if (!hasLink) void import('../../account/offerTeenMode').then(({ offerTeenMode }) => offerTeenMode())
    void LocationInfoUtil.checkUpdateLocation()
    void import('../../ui/dialogs/update/AppUpdateManager').then(({ AppUpdateManager }) =>
      AppUpdateManager.checkForUpdate(),
    )
  }
}

session.removeOnSignOut(SignedInServices)
