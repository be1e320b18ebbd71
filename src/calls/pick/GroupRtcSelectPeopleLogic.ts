import { action, computed, makeObservable, observable, observableShallow } from 'mobx'
import { ask } from '../../core/api/ask'
import { currentUserId } from '../../core/currentUserId'
import { LoadingUtil } from '../../core/feedback/LoadingUtil'
import { getGroupUsers } from '../../model/group/groupCalls'
import type { ImGroupId } from '../../model/group/ids'
import { assistantId } from '../../model/message/GroupChatMentionUserModel'
import type { GroupUserBean } from '../../model/person/GroupUserBean'

/** Whom the user can call in a group, and whom they have picked. */
export class GroupRtcSelectPeopleLogic {
  /** In the order in which they were picked. */
  readonly selectedMembers: GroupUserBean[] = []
  searchText = ''
  private allMembers: readonly GroupUserBean[] = []

  constructor() {
    makeObservable<this, 'allMembers' | 'setMembers'>(this, {
      selectedMembers: observableShallow,
      searchText: observable,
      allMembers: observableShallow,
      shownMembers: computed,
      toggle: action,
      search: action,
      setMembers: action,
    })
  }

  get shownMembers(): readonly GroupUserBean[] {
    const wanted = this.searchText.trim().toLowerCase()
    if (!wanted) return this.allMembers
    return this.allMembers.filter(({ username }) => username?.toLowerCase().includes(wanted))
  }

  search(text: string): void {
    this.searchText = text
  }

  toggle(member: GroupUserBean): void {
    const index = this.selectedMembers.indexOf(member)
    if (index < 0) this.selectedMembers.push(member)
    else this.selectedMembers.splice(index, 1)
  }

  async getGroupMembers(imGroupId: ImGroupId): Promise<void> {
    LoadingUtil.show()
    const { answer } = await ask(getGroupUsers, { group_id: imGroupId })
    LoadingUtil.dismiss()
    if (answer) this.setMembers(answer.users)
  }

  /** The assistant comes by itself. */
  private setMembers(users: readonly GroupUserBean[]): void {
    const left = [currentUserId(), assistantId]
    this.allMembers = users.filter(({ id = '', role_id }) => role_id !== '0' && !left.includes(id))
  }
}
