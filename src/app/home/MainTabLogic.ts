import { action, makeObservable, observable, runInAction } from 'mobx'
import { ask } from '../../core/api/ask'
import { isSuccessful } from '../../core/api/isSuccessful'
import { eventBus } from '../../core/EventBus'
import { SingularDeepLinkEvent } from '../../core/events/SingularDeepLinkEvent'
import { locator } from '../../core/ServiceLocator'
import { session } from '../../core/Session'
import { StorageService } from '../../core/StorageService'
import { initializeUserGameProfile } from '../../model/person/ownCalls'
import { storedGameSettings } from '../../user/storedGameSettings'

export type GroupTaskTabType = 'filters' | 'groups' | 'tasks'

/** The tabs as the back end calls them when somebody signs in. */
const tabByDefaultPage: Record<string, GroupTaskTabType> = {
  fun_filter_new: 'filters',
  chat: 'groups',
  work: 'tasks',
}

/** The tabs to which campaigns lead; "zorvi" leaves the page at the one where it is. */
const tabByLinkTarget: Partial<Record<SingularDeepLinkEvent['target'], GroupTaskTabType>> = {
  chat: 'groups',
  fun: 'filters',
}

/** What the home page is at. */
export class MainTabLogic {
  groupTaskType: GroupTaskTabType = 'groups'

  private readonly unsubscribeFromLinks = eventBus.on(SingularDeepLinkEvent, ({ target }) =>
    runInAction(() => {
      this.groupTaskType = tabByLinkTarget[target] ?? this.groupTaskType
    }),
  )

  constructor() {
    makeObservable(this, { groupTaskType: observable, jumpToDefaultPage: action })
  }

  onClose(): void {
    this.unsubscribeFromLinks()
  }

  jumpToDefaultPage(): void {
    this.groupTaskType = tabByDefaultPage[locator.find(StorageService).getDefaultUi() ?? ''] ?? 'filters'
  }

  /** Has the back end make the user's figure for games, once for each user on this phone. */
  async initializeUserGameImage(): Promise<void> {
    const storage = locator.find(StorageService)
    // After the first sign-in the user's record is still on its way.
    for (let wait = 0; wait < 20 && !storage.getUserInfoData().id; wait++) {
      await new Promise((resolve) => setTimeout(resolve, 200))
    }
    const { id } = storage.getUserInfoData()
    if (!id || storedGameSettings.getInitializedUserGameImage()) return
    const make = async () => isSuccessful(await ask(initializeUserGameProfile, {}))
    const isMade = (await make()) || (await make())
    // Somebody else may have signed in meanwhile.
    if (isMade && storage.getUserInfoData().id === id) storedGameSettings.setInitializedUserGameImage()
  }
}

session.removeOnSignOut(MainTabLogic)
