import { computed, makeObservable } from 'mobx'
import type { MessageAtModel } from '../../../model/message/MessageAtModel'
import type { MentionField } from './MentionField'

const atSigns = /[@＠]/g

/**
 * The search for a member to mention: the text after the "@" at the caret. The user keeps typing in the composer,
 * because moving the focus to another field would lose letters of an IME composition.
 */
export class MentionQuery {
  /**
   * Index among all "@" in the text. Its position may still change, because the keyboard may convert the text before
   * it.
   */
  private readonly atSignIndex: number
  private readonly textAfterCaret: string

  constructor(private readonly field: MentionField) {
    const { text, caret } = field
    this.atSignIndex = [...text.slice(0, caret).matchAll(atSigns)].length - 1
    this.textAfterCaret = text.slice(caret)
    makeObservable(this, { text: computed, isNameComplete: computed })
  }

  /** Undefined if the "@" was deleted or the user has typed somewhere else. */
  get text(): string | undefined {
    const { start, end } = this
    const { text, lastEditEnd } = this.field
    const hasAtSign = start > 0
    const isEditedHere = start <= Math.min(end, lastEditEnd) && text.endsWith(this.textAfterCaret)
    return hasAtSign && isEditedHere ? text.slice(start, end) : undefined
  }

  /** True if the query contains a full name and more text after it. */
  get isNameComplete(): boolean {
    const { start, end } = this
    return this.field.positions.some(
      (position) => position.start === start - 1 && start + position.mention.name.length < end,
    )
  }

  replaceWith(replacement: string, mention?: MessageAtModel): void {
    if (this.text !== undefined) this.field.insert(replacement, mention, this.start, this.end)
  }

  private get start(): number {
    const match = [...this.field.text.matchAll(atSigns)][this.atSignIndex]
    return match ? match.index + 1 : 0
  }

  private get end(): number {
    return this.field.text.length - this.textAfterCaret.length
  }
}
