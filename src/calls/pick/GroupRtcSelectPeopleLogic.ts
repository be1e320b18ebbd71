import { action, computed, makeObservable, observable, observableRef } from 'mobx'
import { currentUserId } from '../../core/currentUserId'
import { LoadingUtil } from '../../core/feedback/LoadingUtil'
import { showInfoToast } from '../../core/feedback/toastUtil'
import { searchable } from '../../core/format/searchable'
import { locator } from '../../core/ServiceLocator'
import { loadMembers } from '../../im/loadGroup'
import { S } from '../../l10n/S'
import type { GroupChat } from '../../model/group/GroupChat'
import type { GroupUserBean } from '../../model/person/GroupUserBean'
import { mostPeople } from '../../platform/rtc/protocol'
import { ContactPersonDatabaseController } from '../../user/ContactPersonDatabaseController'

/** Whom the user can call in a group, and whom they have picked. */
export class GroupRtcSelectPeopleLogic {
  searchText = ''
  private readonly contacts = locator.find(ContactPersonDatabaseController)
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
    const isFound = (member: GroupUserBean) =>
      searchable([member.username, this.nameOf(member)].join('\n')).includes(wanted)
    return wanted ? others.filter(isFound) : others
  }

  nameOf(member: GroupUserBean): string {
    return this.contacts.nameOf(member)
  }

  search(text: string): void {
    this.searchText = text
  }

  isSelected({ id }: GroupUserBean): boolean {
    return this.selectedIds.includes(id)
  }

  /** More may be called than can come; the user, who is the first there, knows it before it rings. */
  toggle(member: GroupUserBean): void {
    if (this.isSelected(member)) {
      this.selectedIds = this.selectedIds.filter((id) => id !== member.id)
      return
    }
    this.selectedIds = [...this.selectedIds, member.id]
    if (this.selectedIds.length >= mostPeople) showInfoToast(S.current.voiceCallTakesXPeople(mostPeople))
  }

  /** The conversation knows them already, as a rule. */
  async getGroupMembers(): Promise<void> {
    const loading = loadMembers(this.group)
    await (this.group.members.length === 0 ? LoadingUtil.during(loading) : loading)
  }
}
