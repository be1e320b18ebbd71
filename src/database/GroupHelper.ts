import { locator } from '../core/ServiceLocator'
import { DBManager } from './DBManager'
import type { Group } from './Group'

export const GroupHelper = {
  /** A stored group with the same `groupAgoraId` is replaced whole and keeps its id. */
  async upsertGroupWidthIndex(group: Group): Promise<void> {
    await locator.find(DBManager).addOrUpdateWithIndex(group, 'groupAgoraId')
  },
}
