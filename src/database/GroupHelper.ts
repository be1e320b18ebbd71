import { locator } from '../core/ServiceLocator'
import { DBManager } from './DBManager'
import type { Group } from './Group'

export const GroupHelper = {
  /** Replaces the stored group with the same `groupAgoraId` and keeps its row id. */
  async upsertGroupWidthIndex(group: Group): Promise<void> {
    await locator.find(DBManager).addOrUpdateWithIndex(group, 'groupAgoraId')
  },
}
