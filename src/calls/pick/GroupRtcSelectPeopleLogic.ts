import { action, computed, makeObservable, observable, observableRef } from 'mobx'
import { currentUserId } from '../../core/currentUserId'
import { LoadingUtil } from '../../core/feedback/LoadingUtil'
import { showInfoToast } from '../../core/feedback/toastUtil'
import { normalizeForSearch } from '../../core/format/normalizeForSearch'
import { locator } from '../../core/ServiceLocator'
import { loadMembers } from '../../im/loadMembers'
import { S } from '../../l10n/S'
import type { GroupChat } from '../../model/group/GroupChat'
import type { GroupUserBean } from '../../model/person/GroupUserBean'
import { maxCallMembers } from '../../platform/rtc/protocol'
import { ContactPersonDatabaseController } from '../../user/ContactPersonDatabaseController'

/** The members of a group that the user can call, and those that are selected. */
export class GroupRtcSelectPeopleLogic {
  searchText = ''
  private readonly contacts = locator.find(ContactPersonDatabaseController)
  private selectedIds: readonly (string | undefined)[] = []

  constructor(private readonly group: GroupChat) {
    makeObservable<this, 'selectedIds'>(this, {
      searchText: observable,
      selectedIds: observableRef,
      selectedMembers: computed,
      filteredMembers: computed,
      toggleMember: action,
      setSearchText: action,
    })
  }

  /** In the order in which they were selected. */
  get selectedMembers(): readonly GroupUserBean[] {
    return this.selectedIds.flatMap((id) => this.group.humanMembers.find((member) => member.id === id) ?? [])
  }

  /** Without the assistant, which joins every call anyway. */
  get filteredMembers(): readonly GroupUserBean[] {
    const others = this.group.humanMembers.filter(({ id }) => id !== currentUserId())
    const query = normalizeForSearch(this.searchText.trim())
    const matchesQuery = (member: GroupUserBean) =>
      normalizeForSearch([member.username, this.displayNameOf(member)].join('\n')).includes(query)
    return query ? others.filter(matchesQuery) : others
  }

  displayNameOf(member: GroupUserBean): string {
    return this.contacts.displayNameOf(member)
  }

  setSearchText(text: string): void {
    this.searchText = text
  }

  isSelected({ id }: GroupUserBean): boolean {
    return this.selectedIds.includes(id)
  }

  /** Allows more members than can join, but shows the limit. The user takes one of the places. */
  toggleMember(member: GroupUserBean): void {
    if (this.isSelected(member)) {
      this.selectedIds = this.selectedIds.filter((id) => id !== member.id)
      return
    }
    this.selectedIds = [...this.selectedIds, member.id]
    if (this.selectedIds.length >= maxCallMembers)
      showInfoToast(S.current.voiceCallTakesXPeople(maxCallMembers))
  }

  /** Refreshes the members. Shows a loading indicator if the chat hasn't loaded them already. */
  async getGroupMembers(): Promise<void> {
    const membersLoaded = loadMembers(this.group)
    await (this.group.members.length === 0 ? LoadingUtil.showWhile(membersLoaded) : membersLoaded)
  }
}
