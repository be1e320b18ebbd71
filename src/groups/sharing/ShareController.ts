import { action, computed, makeObservable, observable, observableRef, runInAction } from 'mobx'
import { AnalyticsManager } from '../../core/AnalyticsManager'
import { normalizeForSearch } from '../../core/format/normalizeForSearch'
import { locator } from '../../core/ServiceLocator'
import { AgoraLogic } from '../../im/AgoraLogic'
import { forwardedGroups } from '../../im/forwardedGroups'
import { forwardMessageToGroup } from '../../im/forwardMessageToGroup'
import { sendShareComment, sendShareMessage } from '../../im/sendShareMessage'
import type { GroupChat } from '../../model/group/GroupChat'
import { GroupChatMessageContentType } from '../../model/message/GroupChatMessageContentType'
import type { GroupChatMessageModel } from '../../model/message/GroupChatMessageModel'
import { AnalyticEvent } from '../../platform/analytics/AnalyticEvent'

const { shareNews, shareReport } = GroupChatMessageContentType

/** A message that is being handed on, and the groups that are to have it. */
export class ShareController {
  /** In the order in which they were chosen. */
  selectedGroups: readonly GroupChat[] = []
  note = ''
  searchText = ''
  /** Groups to which it is on its way. */
  sendingGroups: readonly GroupChat[] = []
  /** Groups that have the message, with the note if there was one. */
  private sentGroups: readonly GroupChat[] = []
  /** Groups that have the card, though the note may not have got there. */
  private readonly groupsWithCard = new Set<GroupChat>()
  private readonly agora = locator.find(AgoraLogic)
  /** All but games. The order stays as it is now: what one taps on must not move away. */
  private readonly shareableGroups = this.agora.conversationList.filter((group) => !group.isGame)
  /** The groups that the user has shared with most. */
  readonly recentForwards = this.getMostSharedGroups()

  constructor(
    readonly message: GroupChatMessageModel,
    /** A card that is sent; otherwise a message that is forwarded. */
    readonly isCard: boolean,
  ) {
    makeObservable<this, 'sentGroups' | 'searchableNames'>(this, {
      selectedGroups: observableRef,
      note: observable,
      searchText: observable,
      sendingGroups: observableRef,
      sentGroups: observableRef,
      filteredGroups: computed,
      searchableNames: computed,
      toggleGroup: action,
      setNote: action,
      searchGroups: action,
    })
  }

  /** With a search, those whose name has its words. */
  get filteredGroups(): readonly GroupChat[] {
    const words = normalizeForSearch(this.searchText.trim())
    if (words === '') return this.shareableGroups
    const { searchableNames } = this
    return this.shareableGroups.filter((_, index) => searchableNames[index]!.includes(words))
  }

  /** Kept while somebody searches: each letter goes through all of them. */
  private get searchableNames(): readonly string[] {
    return this.shareableGroups.map(({ name }) => normalizeForSearch(name))
  }

  isSent(group: GroupChat): boolean {
    return this.sentGroups.includes(group)
  }

  toggleGroup(group: GroupChat): void {
    this.selectedGroups = this.selectedGroups.includes(group)
      ? this.selectedGroups.filter((other) => other !== group)
      : [...this.selectedGroups, group]
  }

  setNote(note: string): void {
    this.note = note
  }

  searchGroups(text: string): void {
    this.searchText = text
  }

  /**
   * True when all of them have it. Those that don't stay chosen, and the user has been told why; so do those that were
   * chosen meanwhile.
   */
  async sendToSelectedGroups(): Promise<boolean> {
    const groups = this.selectedGroups
    const arrived = await this.send(groups, this.note.trim())
    runInAction(() => {
      this.selectedGroups = this.selectedGroups.filter((group) => !arrived.includes(group))
    })
    return arrived.length === groups.length && this.selectedGroups.length === 0
  }

  async sendToGroup(group: GroupChat, note = ''): Promise<boolean> {
    return (await this.send([group], note)).length > 0
  }

  /** `to` is "chat" or "other". */
  trackShare(to: 'chat' | 'other'): void {
    const { content_type: kind } = this.message
    const type = kind === shareNews ? 'explore' : kind === shareReport ? 'research' : 'slides'
    locator.find(AnalyticsManager).event(AnalyticEvent.shareClickApp, { type, to })
  }

  private getMostSharedGroups(): readonly GroupChat[] {
    const history = forwardedGroups.forwardList(this.agora.agoraUserId)
    return history.flatMap(([id]) => this.shareableGroups.find(({ imGroupId }) => imGroupId === id) ?? [])
  }

  private async send(groups: readonly GroupChat[], note: string): Promise<readonly GroupChat[]> {
    runInAction(() => {
      this.sendingGroups = [...this.sendingGroups, ...groups]
    })
    const arrived = this.isCard ? await this.sendCard(groups, note) : await this.forward(groups, note)
    runInAction(() => {
      this.sendingGroups = this.sendingGroups.filter((group) => !groups.includes(group))
      this.sentGroups = [...this.sentGroups, ...arrived]
    })
    return arrived
  }

  private async forward(groups: readonly GroupChat[], note: string): Promise<readonly GroupChat[]> {
    const ids = groups.map(({ imGroupId }) => imGroupId)
    const isForwarded = await forwardMessageToGroup([this.message.imMessageId ?? ''], ids, note)
    return isForwarded ? groups : []
  }

  /** Where only the note is missing, only the note is sent again. */
  private async sendCard(groups: readonly GroupChat[], note: string): Promise<readonly GroupChat[]> {
    const outcomes = groups.map(async (group) => {
      const { imGroupId } = group
      if (!this.groupsWithCard.has(group) && !(await sendShareMessage(imGroupId, this.message))) return []
      this.groupsWithCard.add(group)
      if (note && !(await sendShareComment(imGroupId, note))) return []
      this.groupsWithCard.delete(group)
      return [group]
    })
    return (await Promise.all(outcomes)).flat()
  }
}
