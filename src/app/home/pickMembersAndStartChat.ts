import { JumpUtils } from '../../routes/JumpUtils'
import { invitePeoplePage } from '../../routes/pages'

/** Lets the user pick members for a new group, and opens its chat. */
export async function pickMembersAndStartChat(): Promise<void> {
  const group = await invitePeoplePage.open({})
  if (group) await JumpUtils.jumpToGroupChat(group)
}
