import { computed, makeObservable } from 'mobx'
import type { MessageAtModel } from '../../../model/message/MessageAtModel'
import type { MentionField } from './MentionField'

const atSigns = /[@＠]/g

/**
 * What the user has written behind the "@" at the caret, to find somebody. It stays in the text, and the keyboard
 * with it: one that composes words would lose letters on the way to another field.
 */
export class MentionSearch {
  /** Which "@" of the text it is: what stands before it may still be converted by the keyboard. */
  private readonly atSignIndex: number
  private readonly textAfterCaret: string

  constructor(private readonly field: MentionField) {
    const { text, caret } = field
    this.atSignIndex = [...text.slice(0, caret).matchAll(atSigns)].length - 1
    this.textAfterCaret = text.slice(caret)
    makeObservable(this, { query: computed, isNameComplete: computed })
  }

  /** Undefined when the "@" is gone, or the user has gone elsewhere in the text and written there. */
  get query(): string | undefined {
    const { start, end } = this
    const { text, lastEditEnd } = this.field
    const stands = start > 0 && start <= Math.min(end, lastEditEnd) && text.endsWith(this.textAfterCaret)
    return stands ? text.slice(start, end) : undefined
  }

  /** Somebody's whole name stands there, and something behind it. */
  get isNameComplete(): boolean {
    const { start, end } = this
    return this.field.positions.some(
      (position) => position.start === start - 1 && start + position.mention.name.length < end,
    )
  }

  replaceQuery(query: string, mention?: MessageAtModel): void {
    if (this.query !== undefined) this.field.insert(query, mention, this.start, this.end)
  }

  private get start(): number {
    const sign = [...this.field.text.matchAll(atSigns)][this.atSignIndex]
    return sign ? sign.index + 1 : 0
  }

  private get end(): number {
    return this.field.text.length - this.textAfterCaret.length
  }
}
