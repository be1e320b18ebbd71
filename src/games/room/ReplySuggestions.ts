import { makeObservable, observable, observableRef, runInAction } from 'mobx'
import { ask } from '../../core/api/ask'
import { showFailToast } from '../../core/feedback/toastUtil'
import { errorMessageFor } from '../../l10n/errorMessageFor'
import type { PresetReplies } from '../../model/game/GameMessageModel'
import { getReplySuggestions } from '../../model/game/gameEndpoints'
import type { ImGroupId } from '../../model/group/ids'

/** Suggested replies: those that come with a message of the narrator, and those that the user has requested. */
export class ReplySuggestions {
  presetReplies: readonly string[] = []
  /** True if the user has to choose one of the preset replies instead of typing. */
  isPresetForced = false
  showHintChips = false

  helpMeReplyList: readonly string[] = []
  showHelpMeReply = false
  private requestedMessageId = ''

  constructor() {
    makeObservable(this, {
      presetReplies: observableRef,
      isPresetForced: observable,
      showHintChips: observable,
      helpMeReplyList: observableRef,
      showHelpMeReply: observable,
    })
  }

  /**
   * Shows the narrator's suggested replies. If the user is typing, they only appear after a tap outside the field,
   * unless `is_force` is set.
   */
  offerPresetReplies(
    { tabs = [], is_force = false }: Partial<PresetReplies>,
    { isWriting }: { isWriting: boolean },
  ): void {
    if (tabs.length === 0) return
    const showHintChips = is_force || !isWriting
    this.set({ presetReplies: tabs, isPresetForced: is_force, showHintChips, showHelpMeReply: false })
  }

  clearReplies(): void {
    this.set({ presetReplies: [], showHintChips: false, showHelpMeReply: false })
  }

  /** Hides the requested replies, and shows the narrator's again if there are any. */
  hideHelpMeReplies(): void {
    this.set({ showHelpMeReply: false, showHintChips: this.presetReplies.length > 0 })
  }

  /** Shows replies to a message that the back end suggests. Requests them only once. */
  async fetchHelpMeReplies(gameId: string, groupId: ImGroupId, messageId: string): Promise<void> {
    this.set({ showHintChips: false, showHelpMeReply: true })
    const hasReplies = messageId === this.requestedMessageId && this.helpMeReplyList.length > 0
    if (hasReplies) return
    this.requestedMessageId = messageId
    this.set({ helpMeReplyList: [] })
    const request = { third_message_id: messageId, game_id: gameId, third_chat_group_id: groupId }
    const { data, ...response } = await ask(getReplySuggestions, request)
    if (messageId !== this.requestedMessageId) return
    const replies = data?.success && data.data?.replies
    if (replies && replies.length > 0) return this.set({ helpMeReplyList: replies })
    if (!this.showHelpMeReply) return
    this.hideHelpMeReplies()
    showFailToast(errorMessageFor(response))
  }

  private set(change: Partial<ReplySuggestions>): void {
    runInAction(() => Object.assign(this, change))
  }
}
