import { action, computed, computedStruct, makeObservable, observable, observableRef } from 'mobx'
import type { MessageAtModel } from '../../../model/message/MessageAtModel'
import { deleteWholeMention } from './deleteWholeMention'
import { insertedText } from './insertedText'
import type { MentionSearch } from './MentionSearch'
import { findAllMentionPositions, type MentionCandidates, type MentionPosition } from './mentionPositions'

/** Keyboards replace a word in two steps, first deleting it. What follows sooner than this belongs to the deletion. */
const wordReplacementMs = 10

const rtlScript = /[\p{Script=Arabic}\p{Script=Hebrew}]/u

/** By the first letter, as browsers have it. */
const directionOf = (text: string) => {
  const [letter] = /\p{L}/u.exec(text) ?? []
  if (letter) return rtlScript.test(letter) ? 'rtl' : 'ltr'
}

/**
 * The text that the user is writing, and who is mentioned in it. The keyboard writes into the textarea, which is never
 * written to while somebody types, but for the rest of a mention that a deletion has touched.
 */
export class MentionField {
  text = ''
  /** How far the last change reached. */
  lastEditEnd = 0
  /** The user has typed or pasted this. */
  onTextInserted: (inserted: string) => void = () => {}
  /** Whom a name mentions that somebody types or pastes. */
  getMentionableUsers: () => readonly MessageAtModel[] = () => []
  /** Set while the user is choosing whom to mention. */
  mentionSearch: MentionSearch | undefined
  /** From the list, also those whose names have been broken since: correcting the name mends the mention. */
  pickedMentions: readonly MessageAtModel[] = []
  /** The conversation may be open above itself: the last one is written in. */
  private textareas: readonly HTMLTextAreaElement[] = []
  private pendingDeletion: { before: string; timer: ReturnType<typeof setTimeout> } | undefined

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

  /** Each person once. */
  get mentions(): readonly MessageAtModel[] {
    const byId = new Map(this.positions.map(({ mention }) => [mention.id, mention]))
    return [...byId.values()]
  }

  /**
   * The text up to the last mention and the word that follows it; every second piece is the name of somebody who is
   * mentioned. Empty without mentions. With Arabic or Hebrew the whole line follows: all of it moves the names.
   */
  get highlightParts(): readonly string[] {
    const { text } = this
    let end = 0
    const pieces = this.positions.flatMap(({ start, mention }) => {
      const before = text.slice(end, start)
      end = start + 1 + mention.name.length
      return [before, text.slice(start, end)]
    })
    const following = rtlScript.test(text) ? /^.*/ : /^\S*/
    return end > 0 ? [...pieces, following.exec(text.slice(end))![0]] : pieces
  }

  /** Set when the text begins with somebody's name and its words run the other way: the browser goes by the name. */
  get direction(): 'ltr' | 'rtl' | undefined {
    const [line = ''] = this.text.split('\n', 1)
    const words = this.positions.reduceRight(
      (rest, { start, mention }) => rest.slice(0, start) + rest.slice(start + 1 + mention.name.length),
      line,
    )
    const direction = directionOf(words)
    return direction === directionOf(line) ? undefined : direction
  }

  /** Where the next insertion goes: the start of what is selected. */
  get caret(): number {
    return this.textarea?.selectionStart ?? this.text.length
  }

  /** From now on the text stands in this textarea. Returns the way to end that. */
  attachTextarea(textarea: HTMLTextAreaElement): () => void {
    this.textareas = [...this.textareas, textarea]
    textarea.value = this.text
    return () => {
      this.textareas = this.textareas.filter((other) => other !== textarea)
      if (this.textarea) this.textarea.value = this.text
    }
  }

  /** The user has changed what the textarea holds, with this text or, while one is composed, the whole of it. */
  handleInput(written = ''): void {
    const { value, selectionStart: caret } = this.textarea!
    const previous = this.text
    const before = this.pendingDeletion?.before ?? previous
    clearTimeout(this.pendingDeletion?.timer)
    this.pendingDeletion = undefined
    // Nobody who was picked for a text that is gone is meant by the next one.
    // While a keyboard converts a text, the caret may stand before all of it.
    this.updateState(
      value,
      /[@＠]/.test(written) ? value.length : caret,
      value === '' ? [] : this.pickedMentions,
    )

    const corrected = this.mentionSearch
      ? undefined
      : deleteWholeMention(before, { text: value, caret }, this.mentionCandidates)
    if (corrected) {
      const correct = () => {
        this.pendingDeletion = undefined
        this.write(corrected.text, corrected.caret, this.pickedWithout(corrected.deletedMention))
      }
      this.pendingDeletion = { before, timer: setTimeout(correct, wordReplacementMs) }
    }
    const inserted = insertedText(previous, value)
    if (inserted) this.onTextInserted(inserted)
  }

  /** Puts it at the caret, or in place of what stands there, and the caret behind it. */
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

  /** Opens the keyboard. */
  focus(): void {
    this.textarea?.focus({ preventScroll: true })
  }

  blur(): void {
    this.textarea?.blur()
  }

  private get textarea(): HTMLTextAreaElement | undefined {
    return this.textareas.at(-1)
  }

  /** Those who were picked come first: others may have the same name. */
  private get mentionCandidates(): MentionCandidates {
    return { picked: this.pickedMentions, users: this.getMentionableUsers() }
  }

  private pickedWithout({ id }: MessageAtModel): readonly MessageAtModel[] {
    const place = this.pickedMentions.findIndex((other) => other.id === id)
    return place < 0 ? this.pickedMentions : this.pickedMentions.toSpliced(place, 1)
  }

  private write(text: string, caret: number, mentions: readonly MessageAtModel[]): void {
    clearTimeout(this.pendingDeletion?.timer)
    this.pendingDeletion = undefined
    this.updateState(text, caret, mentions)
    if (!this.textarea) return
    this.textarea.value = text
    this.textarea.setSelectionRange(caret, caret)
    // The browser follows the caret only when somebody types.
    if (caret === text.length) this.textarea.scrollTop = this.textarea.scrollHeight
  }

  private updateState(text: string, caret: number, picked: readonly MessageAtModel[]): void {
    this.text = text
    this.lastEditEnd = caret
    this.pickedMentions = picked
  }
}
