import { computed, makeObservable } from 'mobx'
import type { MessageAtModel } from '../../../model/message/MessageAtModel'
import type { MentionField } from './MentionField'

/**
 * What the user has written behind the "@" at the caret, to find somebody. It stays in the text, and the keyboard
 * with it: one that composes words would lose letters on the way to another field.
 */
export class MentionSearch {
  private readonly start: number
  private readonly before: string
  private readonly behind: string

  constructor(private readonly field: MentionField) {
    const { text, caret } = field
    this.start = caret
    this.before = text.slice(0, caret - 1)
    this.behind = text.slice(caret)
    makeObservable(this, { query: computed, isNameComplete: computed })
  }

  /** Undefined when the "@" is gone, or something else in the text has changed. */
  get query(): string | undefined {
    const { start, end } = this
    const { text } = this.field
    const stands = end >= start && text.startsWith(this.before) && text.endsWith(this.behind)
    return stands && /[@＠]/.test(text.charAt(start - 1)) ? text.slice(start, end) : undefined
  }

  /** Somebody's whole name stands there, and something behind it. */
  get isNameComplete(): boolean {
    const { start, end } = this
    return this.field.positions.some(
      (position) => position.start === start - 1 && start + position.mention.name.length < end,
    )
  }

  replace(query: string, mention?: MessageAtModel): void {
    if (this.query !== undefined) this.field.insert(query, mention, this.start, this.end)
  }

  private get end(): number {
    return this.field.text.length - this.behind.length
  }
}
