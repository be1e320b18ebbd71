import { action, makeObservable, observable, runInAction } from 'mobx'
import { ask } from '../../core/api/ask'
import { isSuccessful } from '../../core/api/isSuccessful'
import { eventBus } from '../../core/EventBus'
import { SingularDeepLinkEvent } from '../../core/events/SingularDeepLinkEvent'
import { locator } from '../../core/ServiceLocator'
import { sessionLifecycle } from '../../core/SessionLifecycle'
import { StorageService } from '../../core/StorageService'
import { createGameCharacterIfMissing } from '../../model/person/ownEndpoints'
import { storedGameData } from '../../user/storedGameData'

export type GroupTaskTabType = 'filters' | 'groups' | 'tasks'

/** The tab for each landing page that the back end can choose at sign-in. */
const tabByDefaultPage: Record<string, GroupTaskTabType> = {
  fun_filter_new: 'filters',
  chat: 'groups',
  work: 'tasks',
}

/** The tab for each target of a campaign link. "zorvi" keeps the current tab. */
const tabByLinkTarget: Partial<Record<SingularDeepLinkEvent['target'], GroupTaskTabType>> = {
  chat: 'groups',
  fun: 'filters',
}

/** The selected tab of the home page. */
export class MainTabLogic {
  groupTaskType: GroupTaskTabType = 'groups'

  private readonly unsubscribeFromLinks = eventBus.on(SingularDeepLinkEvent, ({ target }) =>
    runInAction(() => {
      this.groupTaskType = tabByLinkTarget[target] ?? this.groupTaskType
    }),
  )

  constructor() {
    makeObservable(this, { groupTaskType: observable, selectDefaultTab: action })
  }

  onClose(): void {
    this.unsubscribeFromLinks()
  }

  selectDefaultTab(): void {
    this.groupTaskType = tabByDefaultPage[locator.find(StorageService).getDefaultUi() ?? ''] ?? 'filters'
  }

  /** Asks the back end to create the user's game character, once per user and device. */
  async initializeUserGameImage(): Promise<void> {
    const storage = locator.find(StorageService)
    // After the first sign-in, the user's profile is still loading. Wait up to 4 s for it.
    for (let attempt = 0; attempt < 20 && !storage.getUserInfoData().id; attempt++) {
      await new Promise((resolve) => setTimeout(resolve, 200))
    }
    const { id } = storage.getUserInfoData()
    if (!id || storedGameData.getInitializedUserGameImage()) return
    const createProfile = async () => isSuccessful(await ask(createGameCharacterIfMissing, {}))
    const isCreated = (await createProfile()) || (await createProfile())
    // Another user may have signed in meanwhile.
    if (isCreated && storage.getUserInfoData().id === id) storedGameData.setInitializedUserGameImage()
  }
}

sessionLifecycle.removeOnSignOut(MainTabLogic)
