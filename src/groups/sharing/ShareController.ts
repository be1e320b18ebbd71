import { action, computed, makeObservable, observable, observableRef, runInAction } from 'mobx'
import { AnalyticsManager } from '../../core/AnalyticsManager'
import { searchable } from '../../core/format/searchable'
import { locator } from '../../core/ServiceLocator'
import { AgoraLogic } from '../../im/AgoraLogic'
import { forwardedGroups } from '../../im/forwardedGroups'
import { forwardMessageToGroup } from '../../im/forwardMessageToGroup'
import { sendShareMessage, sendShareNote } from '../../im/sendShareMessage'
import type { GroupChat } from '../../model/group/GroupChat'
import { GroupChatMessageContentType } from '../../model/message/GroupChatMessageContentType'
import type { GroupChatMessageModel } from '../../model/message/GroupChatMessageModel'
import { AnalyticEvent } from '../../platform/analytics/AnalyticEvent'

const { shareNews, shareReport } = GroupChatMessageContentType

/** A message that is being handed on, and the groups that are to have it. */
export class ShareController {
  /** In the order in which they were chosen. */
  selected: readonly GroupChat[] = []
  note = ''
  searchText = ''
  /** Groups to which it is on its way. */
  sending: readonly GroupChat[] = []
  /** Groups that have the message, with the note if there was one. */
  private sent: readonly GroupChat[] = []
  /** Groups that have the card, though the note may not have got there. */
  private readonly haveCard = new Set<GroupChat>()
  private readonly agora = locator.find(AgoraLogic)
  /** All but games. The order stays as it is now: what one taps on must not move away. */
  private readonly shareable = this.agora.conversationList.filter((group) => !group.isGame)
  /** The groups that the user has shared with most. */
  readonly recentForwards = this.mostUsed()

  constructor(
    readonly message: GroupChatMessageModel,
    /** A card that is sent; otherwise a message that is forwarded. */
    readonly isCard: boolean,
  ) {
    makeObservable<this, 'sent' | 'names'>(this, {
      selected: observableRef,
      note: observable,
      searchText: observable,
      sending: observableRef,
      sent: observableRef,
      groups: computed,
      names: computed,
      toggle: action,
      setNote: action,
      searchGroups: action,
    })
  }

  /** With a search, those whose name has its words. */
  get groups(): readonly GroupChat[] {
    const words = searchable(this.searchText.trim())
    if (words === '') return this.shareable
    const { names } = this
    return this.shareable.filter((_, index) => names[index]!.includes(words))
  }

  /** Kept while somebody searches: each letter goes through all of them. */
  private get names(): readonly string[] {
    return this.shareable.map(({ name }) => searchable(name))
  }

  isSent(group: GroupChat): boolean {
    return this.sent.includes(group)
  }

  toggle(group: GroupChat): void {
    this.selected = this.selected.includes(group)
      ? this.selected.filter((other) => other !== group)
      : [...this.selected, group]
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
    const groups = this.selected
    const arrived = await this.send(groups, this.note.trim())
    runInAction(() => {
      this.selected = this.selected.filter((group) => !arrived.includes(group))
    })
    return arrived.length === groups.length && this.selected.length === 0
  }

  async sendTo(group: GroupChat, note = ''): Promise<boolean> {
    return (await this.send([group], note)).length > 0
  }

  /** `to` is "chat" or "other". */
  report(to: 'chat' | 'other'): void {
    const { content_type: kind } = this.message
    const type = kind === shareNews ? 'explore' : kind === shareReport ? 'research' : 'slides'
    locator.find(AnalyticsManager).event(AnalyticEvent.shareClickApp, { type, to })
  }

  private mostUsed(): readonly GroupChat[] {
    const history = forwardedGroups.forwardList(this.agora.agoraUserId)
    return history.flatMap(([id]) => this.shareable.find(({ imGroupId }) => imGroupId === id) ?? [])
  }

  private async send(groups: readonly GroupChat[], note: string): Promise<readonly GroupChat[]> {
    runInAction(() => {
      this.sending = [...this.sending, ...groups]
    })
    const arrived = this.isCard ? await this.sendCard(groups, note) : await this.forward(groups, note)
    runInAction(() => {
      this.sending = this.sending.filter((group) => !groups.includes(group))
      this.sent = [...this.sent, ...arrived]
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
      if (!this.haveCard.has(group) && !(await sendShareMessage(imGroupId, this.message))) return []
      this.haveCard.add(group)
      if (note && !(await sendShareNote(imGroupId, note))) return []
      this.haveCard.delete(group)
      return [group]
    })
    return (await Promise.all(outcomes)).flat()
  }
}
