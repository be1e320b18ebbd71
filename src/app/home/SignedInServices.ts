import { reaction, when } from 'mobx'
import { ownProfilePage } from '../../account/pages'
import { RtcLogic } from '../../calls/RtcLogic'
import { ask } from '../../core/api/ask'
import { eventBus } from '../../core/EventBus'
import { HideQRGuideEvent } from '../../core/events/HideQRGuideEvent'
import { InsufficientCreditsEvent } from '../../core/events/InsufficientCreditsEvent'
import { locator } from '../../core/ServiceLocator'
import { sessionLifecycle } from '../../core/SessionLifecycle'
import { StorageService } from '../../core/StorageService'
import { TutorialService } from '../../core/TutorialService'
import { groupGameLogic } from '../../games/GroupGameLogic'
import { InviteMemberController } from '../../groups/InviteMemberController'
import { AgoraLogic } from '../../im/AgoraLogic'
import { MessagingBootstrap } from '../../im/MessagingBootstrap'
import { storedChatListState } from '../../im/storedChatListState'
import { GlobalAppLinkUtils } from '../../links/GlobalAppLinkUtils'
import { InsufficientCreditsDialog } from '../../membership/insufficientCreditsDialog'
import { createDefaultGame } from '../../model/game/gameEndpoints'
import { fileCache } from '../../platform/files/FileCache'
import { appLifecycle } from '../../platform/lifecycle/appLifecycle'
import { withTimeout } from '../../platform/withTimeout'
import { gameCatalogPage, invitePeoplePage } from '../../routes/pages'
import { openDatabaseErrorDialog } from '../../ui/dialogs/openDatabaseErrorDialog'
import { whenIdleAndNotScrolling } from '../../ui/screen/whenIdleAndNotScrolling'
import { completeUnfinishedPurchases } from '../../user/plan/completeUnfinishedPurchases'
import { GlobalNetUtils } from '../../user/plan/GlobalNetUtils'
import { fetchUserGameCharacterIfMissing } from '../../user/userGameCharacter'
import { BlueToothManager } from '../../voice/BlueToothManager'
import { LocationInfoUtil } from '../session/LocationInfoUtil'
import { RolesLogic } from '../session/RolesLogic'
import { registerUserServices } from '../session/registerUserServices'
import { DraftStatusService } from './DraftStatusService'
import { GroupTaskLogic } from './GroupTaskLogic'
import { MainTabLogic } from './MainTabLogic'

/** How long the home page waits for the groups stored on this device, in ms. */
const storedGroupsTimeout = 400
/** How much longer it waits for their avatars, in ms. */
const avatarsTimeout = 150
/** About as many chats as fit on the screen. */
const visibleGroupCount = 12
const deferredStartDelay = 2000

/** Lazy-loads the speech recognition code when the browser is idle. */
const lazySpeechManager = {
  async initializeRecognizer(region: string, subscriptionKey: string): Promise<boolean> {
    await new Promise((resolve) => requestIdleCallback(resolve))
    const { AzureSpeechManager } = await import('../../voice/AzureSpeechManager')
    return AzureSpeechManager.instance.initializeRecognizer(region, subscriptionKey)
  },
}

/** Everything that runs while a user is signed in. Starts before the first render and ends when the user signs out. */
export class SignedInServices {
  private disposers: (() => void)[] = []

  /** Starts messaging first. Services that nobody waits for follow when the app is idle. */
  onInit(): void {
    registerUserServices()
    // Loading an image starts the image cache, which takes a while. The list of chats needs the cache soon.
    void fileCache.preload(locator.find(StorageService).getUserInfoData().avatarUrl ?? '')
    const roles = locator.put(RolesLogic, () => new RolesLogic(lazySpeechManager))
    const agora = locator.put(AgoraLogic, () => new AgoraLogic())
    const calls = locator.put(RtcLogic, () => new RtcLogic())
    const messaging = new MessagingBootstrap(roles)
    void messaging.initAgora()

    let gamesRequest: Promise<boolean> | undefined
    const loadGames = () => {
      gamesRequest = groupGameLogic().getOutsideGameList()
    }
    /** Runs at every connection, because the app may have been started offline. */
    const retryFailedRequests = async () => {
      // At a normal start, the first request is still running.
      const areGamesLoaded = await gamesRequest
      if (!calls.features) void calls.getFeatureAccess()
      if (areGamesLoaded === false) loadGames()
    }
    locator.put(MainTabLogic, () => new MainTabLogic()).selectDefaultTab()
    locator.put(GroupTaskLogic, () => new GroupTaskLogic())
    const hasLink = GlobalAppLinkUtils.pendingLink !== undefined
    GlobalAppLinkUtils.onInitHandleAppLinks()
    let cancelDeferredStart = () => {}
    const deferredStartTimer = setTimeout(() => {
      cancelDeferredStart = whenIdleAndNotScrolling(() => this.startDeferredServices(hasLink))
    }, deferredStartDelay)
    this.disposers = [
      () => GlobalAppLinkUtils.onSignedOut(),
      () => messaging.stop(),
      () => clearTimeout(deferredStartTimer),
      () => cancelDeferredStart(),
      when(() => agora.hasStorageFailed, openDatabaseErrorDialog),
      reaction(
        () => calls.features,
        (features) => features && roles.storeNewUiFlag(features),
      ),
      reaction(
        () => agora.loginState === '',
        (isConnected) => void (isConnected && retryFailedRequests()),
      ),
      eventBus.on(
        InsufficientCreditsEvent,
        ({ scene, estimatedCredits }) => void InsufficientCreditsDialog.show(scene, estimatedCredits),
      ),
      // Load the games after the stored groups. Until then, the home page shows the games of the last session.
      when(() => agora.listLoaded, loadGames, { timeout: storedGroupsTimeout, onError: loadGames }),
      eventBus.on(HideQRGuideEvent, () => TutorialService.markTutorialAsShown('guideOverlay')),
      appLifecycle.observe((state) => {
        if (state === 'paused') return
        void LocationInfoUtil.checkUpdateLocation()
        // The user may have arrived in another time zone.
        void locator.maybeFind(InviteMemberController)?.set_time_zone()
        // The user may have read, pinned or deleted conversations in another tab.
        if (agora.listLoaded) void agora.refresh()
      }),
    ]
  }

  onClose(): void {
    for (const dispose of this.disposers) dispose()
  }

  /** Resolves when the stored groups and their avatars are ready to be shown, or after a timeout. */
  async waitForStoredGroups(): Promise<void> {
    const agora = locator.maybeFind(AgoraLogic)
    if (!agora) return
    const hasStoredGroups = storedChatListState.getHasSync(agora.agoraUserId)
    if (!hasStoredGroups) return
    await when(() => agora.listLoaded, { timeout: storedGroupsTimeout }).catch(() => {})
    const visibleGroups = agora.filterConversationList.slice(0, visibleGroupCount)
    const avatars = visibleGroups.flatMap((group) => group.avatars)
    const photos = avatars.filter((url) => !url.startsWith('/pictures/'))
    await withTimeout(avatarsTimeout, Promise.all(photos.map((url) => fileCache.preload(url))))
  }

  private startDeferredServices(hasLink: boolean): void {
    // Preload the pages that the home page links to. They'd open empty while their code is loading.
    for (const page of [ownProfilePage, invitePeoplePage, gameCatalogPage]) page.preload()
    const members = locator.put(InviteMemberController, () => new InviteMemberController())
    void members.groupChat_roles()
    void members.set_time_zone()
    void locator.find(MainTabLogic).initializeUserGameImage().then(fetchUserGameCharacterIfMissing)
    void locator.find(GroupTaskLogic).loadTasks()
    // Sends reactions that couldn't be sent before the app was closed.
    void import('../../conversation/reactions/MessageLikeController').then(
      ({ MessageLikeController }) => MessageLikeController.instance,
    )
    void locator.put(DraftStatusService, () => new DraftStatusService()).syncOnAppStart()
    void locator.put(BlueToothManager, () => new BlueToothManager()).connectKnownHeadsets()
    void ask(createDefaultGame, {})
    void groupGameLogic().getGameTopic()
    void GlobalNetUtils.onRequestSubscribeConfig()
    void completeUnfinishedPurchases()
    // A user who has followed a link wants to see its target, not the teen mode dialog.
    if (!hasLink)
      void import('../../account/offerTeenModeWhenIdle').then(({ offerTeenModeWhenIdle }) =>
        offerTeenModeWhenIdle(),
      )
    void LocationInfoUtil.checkUpdateLocation()
    void import('../../ui/dialogs/update/AppUpdateManager').then(({ AppUpdateManager }) =>
      AppUpdateManager.checkForUpdate(),
    )
  }
}

sessionLifecycle.removeOnSignOut(SignedInServices)
