import { ApiProvider } from '../core/ApiProvider'
import { locator } from '../core/ServiceLocator'

export const AgoraGameAboutUtils = {
  /** Has the back end make the user's first game, unless there is one. */
  async createDefaultGame(): Promise<boolean> {
    const { status, body } = await locator.find(ApiProvider).get('/api/group_chat_v2/create_default_game')
    return status === 200 && body !== undefined
  },
}
