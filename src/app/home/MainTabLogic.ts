import { action, makeObservable, observable } from 'mobx'
import { ApiProvider } from '../../core/ApiProvider'
import { locator } from '../../core/ServiceLocator'
import { session } from '../../core/Session'
import { StorageService } from '../../core/StorageService'

export type GroupTaskTabType = 'filters' | 'groups' | 'tasks'

/** The tabs as the back end calls them when somebody signs in. */
const tabsByPage: Record<string, GroupTaskTabType> = {
  fun_filter_new: 'filters',
  chat: 'groups',
  work: 'tasks',
}

/** What the home page is at. */
export class MainTabLogic {
  groupTaskType: GroupTaskTabType = 'groups'

  constructor() {
    makeObservable(this, { groupTaskType: observable, jumpToDefaultPage: action })
  }

  jumpToDefaultPage(): void {
    this.groupTaskType = tabsByPage[locator.find(StorageService).getDefaultUi() ?? ''] ?? 'filters'
  }

  /** Has the back end make the user's figure for games, once for each user on this phone. */
  async initializeUserGameImage(): Promise<void> {
    const storage = locator.find(StorageService)
    // After the first sign-in the user's record is still on its way.
    for (let wait = 0; wait < 20 && !storage.getUserInfoData().id; wait++) {
      await new Promise((resolve) => setTimeout(resolve, 200))
    }
    const { id } = storage.getUserInfoData()
    if (!id || storage.getInitializedUserGameImage()) return
    const ask = () => locator.find(ApiProvider).post('/api/group_chat/initialize_user_game_profile')
    const isDone = (await ask()).status === 200 || (await ask()).status === 200
    // Somebody else may have signed in meanwhile.
    if (isDone && storage.getUserInfoData().id === id) storage.setInitializedUserGameImage()
  }
}

session.owns(MainTabLogic)
