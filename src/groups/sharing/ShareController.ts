import { action, computed, makeObservable, observable, observableRef, runInAction } from 'mobx'
import { AnalyticsManager } from '../../core/AnalyticsManager'
import { normalizeForSearch } from '../../core/format/normalizeForSearch'
import { locator } from '../../core/ServiceLocator'
import { AgoraLogic } from '../../im/AgoraLogic'
import { forwardMessageToGroup } from '../../im/forwardMessageToGroup'
import { forwardTargets } from '../../im/forwardTargets'
import { sendShareComment, sendShareMessage } from '../../im/sendShareMessage'
import type { GroupChat } from '../../model/group/GroupChat'
import { GroupChatMessageContentType } from '../../model/message/GroupChatMessageContentType'
import type { GroupChatMessageModel } from '../../model/message/GroupChatMessageModel'
import { AnalyticEvent } from '../../platform/analytics/AnalyticEvent'

const { shareNews, shareReport } = GroupChatMessageContentType

/** A message that the user is sharing, and the groups that it goes to. */
export class ShareController {
  /** In the order of selection. */
  selectedGroups: readonly GroupChat[] = []
  note = ''
  searchText = ''
  /** Groups that the message is being sent to. */
  sendingGroups: readonly GroupChat[] = []
  /** Groups that have received the message, including the note if there was one. */
  private sentGroups: readonly GroupChat[] = []
  /** Groups that have received the card, but not yet the note. */
  private readonly groupsWithCard = new Set<GroupChat>()
  private readonly agora = locator.find(AgoraLogic)
  /** All groups except games. The order never changes, so that rows don't move while the user taps them. */
  private readonly shareableGroups = this.agora.conversationList.filter((group) => !group.isGame)
  /** The groups that the user shares with most often. */
  readonly recentForwards = this.getMostSharedGroups()

  constructor(
    readonly message: GroupChatMessageModel,
    /** True for a card created for sharing, false for a message forwarded from a conversation. */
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

  /** The groups whose names contain the search text. */
  get filteredGroups(): readonly GroupChat[] {
    const query = normalizeForSearch(this.searchText.trim())
    if (query === '') return this.shareableGroups
    const { searchableNames } = this
    return this.shareableGroups.filter((_, index) => searchableNames[index]!.includes(query))
  }

  /** Cached, because every keystroke searches all names. */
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
   * Resolves to true if all selected groups received the message. Otherwise, those that didn't, and those selected
   * meanwhile, stay selected. Shows an error if sending failed.
   */
  async sendToSelectedGroups(): Promise<boolean> {
    const groups = this.selectedGroups
    const reachedGroups = await this.send(groups, this.note.trim())
    runInAction(() => {
      this.selectedGroups = this.selectedGroups.filter((group) => !reachedGroups.includes(group))
    })
    return reachedGroups.length === groups.length && this.selectedGroups.length === 0
  }

  async sendToGroup(group: GroupChat, note = ''): Promise<boolean> {
    return (await this.send([group], note)).length > 0
  }

  trackShare(to: 'chat' | 'other'): void {
    const { content_type: contentType } = this.message
    const type = contentType === shareNews ? 'explore' : contentType === shareReport ? 'research' : 'slides'
    locator.find(AnalyticsManager).event(AnalyticEvent.shareClickApp, { type, to })
  }

  private getMostSharedGroups(): readonly GroupChat[] {
    const history = forwardTargets.forwardList(this.agora.agoraUserId)
    return history.flatMap(([id]) => this.shareableGroups.find(({ imGroupId }) => imGroupId === id) ?? [])
  }

  private async send(groups: readonly GroupChat[], note: string): Promise<readonly GroupChat[]> {
    runInAction(() => {
      this.sendingGroups = [...this.sendingGroups, ...groups]
    })
    const reachedGroups = this.isCard ? await this.sendCard(groups, note) : await this.forward(groups, note)
    runInAction(() => {
      this.sendingGroups = this.sendingGroups.filter((group) => !groups.includes(group))
      this.sentGroups = [...this.sentGroups, ...reachedGroups]
    })
    return reachedGroups
  }

  private async forward(groups: readonly GroupChat[], note: string): Promise<readonly GroupChat[]> {
    const ids = groups.map(({ imGroupId }) => imGroupId)
    const isForwarded = await forwardMessageToGroup([this.message.imMessageId ?? ''], ids, note)
    return isForwarded ? groups : []
  }

  /** If only the note failed, a retry sends only the note. */
  private async sendCard(groups: readonly GroupChat[], note: string): Promise<readonly GroupChat[]> {
    const results = groups.map(async (group) => {
      const { imGroupId } = group
      const hasCard = this.groupsWithCard.has(group) || (await sendShareMessage(imGroupId, this.message))
      if (!hasCard) return []
      this.groupsWithCard.add(group)
      const isComplete = !note || (await sendShareComment(imGroupId, note))
      if (!isComplete) return []
      this.groupsWithCard.delete(group)
      return [group]
    })
    return (await Promise.all(results)).flat()
  }
}
