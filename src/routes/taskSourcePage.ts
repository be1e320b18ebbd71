import { page } from '../core/navigator/page'
import type { GroupId } from '../model/group/ids'
import type { TaskList } from '../model/task/TaskList'

/** The assistant's tasks for a group, one by one, and how it works on them. */
export const taskSourcePage = page<{ groupId: GroupId; taskList: TaskList }>(
  '/TaskSourcePage',
  async () => (await import('../tasks/list/TaskSourcePage')).TaskSourcePage,
)
