import { action, computed, makeObservable, observable, observableRef } from 'mobx'
import { currentUserId } from '../../core/currentUserId'
import { LoadingUtil } from '../../core/feedback/LoadingUtil'
import { searchable } from '../../core/format/searchable'
import { loadMembers } from '../../im/loadGroup'
import type { GroupChat } from '../../model/group/GroupChat'
import type { GroupUserBean } from '../../model/person/GroupUserBean'

/** Whom the user can call in a group, and whom they have picked. */
export class GroupRtcSelectPeopleLogic {
  searchText = ''
  private selectedIds: readonly (string | undefined)[] = []

  constructor(private readonly group: GroupChat) {
    makeObservable<this, 'selectedIds'>(this, {
      searchText: observable,
      selectedIds: observableRef,
      selectedMembers: computed,
      shownMembers: computed,
      toggle: action,
      search: action,
    })
  }

  /** In the order in which they were picked. */
  get selectedMembers(): readonly GroupUserBean[] {
    return this.selectedIds.flatMap((id) => this.group.people.find((member) => member.id === id) ?? [])
  }

  /** The assistant comes by itself. */
  get shownMembers(): readonly GroupUserBean[] {
    const others = this.group.people.filter(({ id }) => id !== currentUserId())
    const wanted = searchable(this.searchText.trim())
    return wanted ? others.filter(({ username = '' }) => searchable(username).includes(wanted)) : others
  }

  search(text: string): void {
    this.searchText = text
  }

  isSelected({ id }: GroupUserBean): boolean {
    return this.selectedIds.includes(id)
  }

  toggle(member: GroupUserBean): void {
    this.selectedIds = this.isSelected(member)
      ? this.selectedIds.filter((id) => id !== member.id)
      : [...this.selectedIds, member.id]
  }

  /** The conversation knows them already, as a rule. */
  async getGroupMembers(): Promise<void> {
    if (this.group.members.length === 0) LoadingUtil.show()
    await loadMembers(this.group)
    LoadingUtil.dismiss()
  }
}
