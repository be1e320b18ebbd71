import { action, computed, computedStruct, makeObservable, observable, observableRef } from 'mobx'
import type { MessageAtModel } from '../../../model/message/MessageAtModel'
import { correctMentionDeletion } from './correctMentionDeletion'
import { insertedText } from './insertedText'
import type { MentionQuery } from './MentionQuery'
import { findAllMentionPositions, type MentionCandidates, type MentionPosition } from './mentionPositions'

/** Time in ms that keyboards may take between deleting a word and inserting its replacement. */
const wordReplacementMs = 10

const rtlScript = /[\p{Script=Arabic}\p{Script=Hebrew}]/u

/** Text direction by the first letter, as browsers determine it. */
const directionOf = (text: string) => {
  const [letter] = /\p{L}/u.exec(text) ?? []
  if (letter) return rtlScript.test(letter) ? 'rtl' : 'ltr'
}

/**
 * The text in the composer, and the members mentioned in it. While the user is typing, the textarea is only written to
 * by the keyboard, except to delete the rest of a mention.
 */
export class MentionField {
  text = ''
  /** Where the last change ended. */
  lastEditEnd = 0
  /** Called with text that the user has typed or pasted. */
  onTextInserted: (inserted: string) => void = () => {}
  /** Returns the users who can be mentioned by typing or pasting their name. */
  getMentionableUsers: () => readonly MessageAtModel[] = () => []
  /** Set while the list of members to mention is open. */
  mentionQuery: MentionQuery | undefined
  /**
   * Mentions picked from the list. Kept even if their name is changed, so that correcting the name restores the
   * mention.
   */
  pickedMentions: readonly MessageAtModel[] = []
  /** One for each page that shows this conversation. The last one is on top and in use. */
  private textareas: readonly HTMLTextAreaElement[] = []
  private pendingDeletion: { textBefore: string; timer: ReturnType<typeof setTimeout> } | undefined

  constructor() {
    makeObservable<this, 'updateState'>(this, {
      text: observable,
      getMentionableUsers: observableRef,
      pickedMentions: observableRef,
      positions: computed,
      mentions: computed,
      highlightParts: computedStruct,
      direction: computed,
      updateState: action,
    })
  }

  get positions(): readonly MentionPosition[] {
    return findAllMentionPositions(this.text, this.mentionCandidates)
  }

  /** Each mentioned user once. */
  get mentions(): readonly MessageAtModel[] {
    const byId = new Map(this.positions.map(({ mention }) => [mention.id, mention]))
    return [...byId.values()]
  }

  /** The text and mentions as others get to read them. */
  get publicContent(): { text: string; mentions: readonly MessageAtModel[] } {
    const text = this.positions.reduceRight((rest, { start, mention: { name, publicName = name } }) => {
      const nameStart = start + 1
      return rest.slice(0, nameStart) + publicName + rest.slice(nameStart + name.length)
    }, this.text)
    return {
      text,
      mentions: this.mentions.map(({ id, name, publicName = name }) => ({ id, name: publicName })),
    }
  }

  /**
   * The text up to the word after the last mention, split so that every second part is a mention. Empty without
   * mentions. With Arabic or Hebrew, the whole rest of the line is included, because it affects where the names are.
   */
  get highlightParts(): readonly string[] {
    const { text } = this
    let end = 0
    const parts = this.positions.flatMap(({ start, mention }) => {
      const before = text.slice(end, start)
      end = start + 1 + mention.name.length
      return [before, text.slice(start, end)]
    })
    const textAfterMention = rtlScript.test(text) ? /^.*/ : /^\S*/
    return end > 0 ? [...parts, textAfterMention.exec(text.slice(end))![0]] : parts
  }

  /**
   * Set if the text starts with a mention and the rest of the line runs in the other direction. Browsers would go by
   * the name.
   */
  get direction(): 'ltr' | 'rtl' | undefined {
    const [line = ''] = this.text.split('\n', 1)
    const textWithoutMentions = this.positions.reduceRight(
      (rest, { start, mention }) => rest.slice(0, start) + rest.slice(start + 1 + mention.name.length),
      line,
    )
    const direction = directionOf(textWithoutMentions)
    return direction === directionOf(line) ? undefined : direction
  }

  /** Start of the selection, where text is inserted. */
  get caret(): number {
    return this.textarea?.selectionStart ?? this.text.length
  }

  /** Shows the text in this textarea. Returns a function that detaches it. */
  attachTextarea(textarea: HTMLTextAreaElement): () => void {
    this.textareas = [...this.textareas, textarea]
    textarea.value = this.text
    return () => {
      this.textareas = this.textareas.filter((other) => other !== textarea)
      if (this.textarea) this.textarea.value = this.text
    }
  }

  /**
   * Call when the user has changed the textarea. `written` is the inserted text or, during IME composition, all text
   * being composed.
   */
  handleInput(written = ''): void {
    const { value, selectionStart: caret } = this.textarea!
    const previousText = this.text
    const textBeforeDeletion = this.pendingDeletion?.textBefore ?? previousText
    clearTimeout(this.pendingDeletion?.timer)
    this.pendingDeletion = undefined
    const containsAtSign = /[@＠]/.test(written)
    // The caret may be before the composed text. Count the edit as reaching the end, so that the search stays open.
    const editEnd = containsAtSign ? value.length : caret
    // Emptying the field also forgets the picked mentions, which must not apply to the next text.
    const pickedMentions = value === '' ? [] : this.pickedMentions
    this.updateState(value, editEnd, pickedMentions)

    const correction = this.mentionQuery
      ? undefined
      : correctMentionDeletion(textBeforeDeletion, { text: value, caret }, this.mentionCandidates)
    // Wait before correcting, because the keyboard may only have deleted a word to insert another one.
    if (correction) {
      const applyCorrection = () => {
        this.pendingDeletion = undefined
        this.write(correction.text, correction.caret, this.pickedWithout(correction.deletedMention))
      }
      this.pendingDeletion = {
        textBefore: textBeforeDeletion,
        timer: setTimeout(applyCorrection, wordReplacementMs),
      }
    }
    const inserted = insertedText(previousText, value)
    if (inserted) this.onTextInserted(inserted)
  }

  /** Inserts text at the caret or in place of the given range, and moves the caret behind it. */
  insert(text: string, mention?: MessageAtModel, start = this.caret, end = start): void {
    const { pickedMentions } = this
    const next = this.text.slice(0, start) + text + this.text.slice(end)
    this.write(next, start + text.length, mention ? [...pickedMentions, mention] : pickedMentions)
  }

  setText(text: string, mentions: readonly MessageAtModel[]): void {
    this.write(text, text.length, mentions)
  }

  get isFocused(): boolean {
    return this.textarea !== undefined && this.textarea === document.activeElement
  }

  /** Focuses the field, which opens the keyboard. */
  focus(): void {
    this.textarea?.focus({ preventScroll: true })
  }

  blur(): void {
    this.textarea?.blur()
  }

  private get textarea(): HTMLTextAreaElement | undefined {
    return this.textareas.at(-1)
  }

  /** Picked mentions take precedence over other users with the same name. */
  private get mentionCandidates(): MentionCandidates {
    return { picked: this.pickedMentions, users: this.getMentionableUsers() }
  }

  private pickedWithout({ id }: MessageAtModel): readonly MessageAtModel[] {
    const index = this.pickedMentions.findIndex((other) => other.id === id)
    return index < 0 ? this.pickedMentions : this.pickedMentions.toSpliced(index, 1)
  }

  private write(text: string, caret: number, mentions: readonly MessageAtModel[]): void {
    clearTimeout(this.pendingDeletion?.timer)
    this.pendingDeletion = undefined
    this.updateState(text, caret, mentions)
    if (!this.textarea) return
    this.textarea.value = text
    this.textarea.setSelectionRange(caret, caret)
    // Browsers scroll to the caret only when the user types.
    if (caret === text.length) this.textarea.scrollTop = this.textarea.scrollHeight
  }

  private updateState(text: string, caret: number, picked: readonly MessageAtModel[]): void {
    this.text = text
    this.lastEditEnd = caret
    this.pickedMentions = picked
  }
}
