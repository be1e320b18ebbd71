import { JumpUtils } from '../../routes/JumpUtils'
import { invitePeoplePage } from '../../routes/pages'

/** Lets the user pick people, and opens the new group's conversation. */
export async function startGroup(): Promise<void> {
  const group = await invitePeoplePage.open({})
  if (group) await JumpUtils.jumpToGroupChat(group)
}
