import { action, computed, makeObservable, observable, observableRef, runInAction } from 'mobx'
import { foldCaseAndAccents, normalizeForSearch } from '../../../core/format/normalizeForSearch'
import { locator } from '../../../core/ServiceLocator'
import type { GroupUserBean } from '../../../model/person/GroupUserBean'
import { hasChinese, loadPinyin, type Pinyin } from '../../../platform/pinyin/Pinyin'
import { ContactPersonDatabaseController } from '../../../user/ContactPersonDatabaseController'
import type { MentionQuery } from '../field/MentionQuery'
import { type GroupedContactInfo, groupContactsByLetter } from './groupContactsByLetter'

/** State of the list in which the user searches for members to mention. */
export class MentionPicker {
  selected: readonly GroupUserBean[] = []
  /** Loaded only if a member has a Chinese name. */
  private pinyin: Pinyin | undefined
  /** False while `pinyin` is loading. The list is empty until then. */
  private isReady: boolean

  constructor(
    /** The assistant, which is listed first. */
    readonly administrator: GroupUserBean | undefined,
    readonly contacts: readonly GroupUserBean[],
    private readonly mentionQuery: MentionQuery,
  ) {
    this.isReady = !this.allUsers.some((user) => hasChinese(this.getSearchableNames(user).join()))
    makeObservable<this, 'pinyin' | 'isReady' | 'searchTexts'>(this, {
      selected: observableRef,
      pinyin: observableRef,
      isReady: observable,
      groupedContacts: computed,
      filteredGroupedContacts: computed,
      isAdministratorShown: computed,
      searchTexts: computed,
      shouldClose: computed,
      select: action,
    })
    if (!this.isReady) void this.initPinyin()
  }

  get query(): string {
    return this.mentionQuery.text ?? ''
  }

  get isSearching(): boolean {
    return this.normalizedQuery !== ''
  }

  get groupedContacts(): readonly GroupedContactInfo[] {
    return this.isReady ? groupContactsByLetter(this.contacts, this.pinyin) : []
  }

  get filteredGroupedContacts(): readonly GroupedContactInfo[] {
    if (!this.isSearching) return this.groupedContacts
    return this.groupedContacts
      .map(({ letter, contacts }) => ({
        letter,
        contacts: contacts.filter((user) => this.matchesQuery(user)),
      }))
      .filter(({ contacts }) => contacts.length > 0)
  }

  get isAdministratorShown(): boolean {
    return this.administrator !== undefined && this.matchesQuery(this.administrator)
  }

  get isEmpty(): boolean {
    return this.isSearching && !this.isAdministratorShown && this.filteredGroupedContacts.length === 0
  }

  /**
   * The user that Enter picks: an exact match, else the first match of the text as typed, else the first in the list.
   */
  get bestMatch(): GroupUserBean | undefined {
    const contacts = this.filteredGroupedContacts.flatMap(({ contacts }) => contacts)
    const matches = this.isAdministratorShown ? [this.administrator!, ...contacts] : contacts
    const isExactMatch = (user: GroupUserBean) =>
      this.searchTexts.get(user)!.split('\n').includes(this.normalizedQuery)
    const typedText = foldCaseAndAccents(this.query.trim())
    const containsTypedText = (user: GroupUserBean) => this.searchTexts.get(user)!.includes(typedText)
    return matches.find(isExactMatch) ?? matches.find(containsTypedText) ?? matches[0]
  }

  /**
   * True if the user has typed a full name and more text, or text that can't match anybody. The list would only cover
   * what they are writing.
   */
  get shouldClose(): boolean {
    const { text: query, isNameComplete } = this.mentionQuery
    if (query === undefined || /^\s/.test(query)) return true
    // A single word keeps the list open, even if it matches nobody.
    if (!isNameComplete && !/\s/.test(query)) return false
    const isStartOfName = [...this.searchTexts.values()].some((texts) =>
      `\n${texts}`.includes(`\n${normalizeForSearch(query)}`),
    )
    return !isStartOfName && (isNameComplete || (this.isReady && this.isEmpty))
  }

  search(text: string): void {
    this.mentionQuery.replaceWith(text)
  }

  select(user: GroupUserBean): void {
    this.selected = [...this.selected, user]
  }

  /** The nickname given by the user, or else the name in this group. */
  getDisplayName({ id, usernick, username = '' }: GroupUserBean): string {
    return locator.maybeFind(ContactPersonDatabaseController)?.remarkNameOf(id) || usernick || username
  }

  private get normalizedQuery(): string {
    return normalizeForSearch(this.query.trim())
  }

  private matchesQuery(user: GroupUserBean): boolean {
    const texts = this.searchTexts.get(user)!
    // During pinyin input, keyboards insert "zhang san" or "zhang'san" before converting it to a Chinese name.
    return texts.includes(this.normalizedQuery) || texts.includes(this.normalizedQuery.replace(/[\s']/g, ''))
  }

  private get allUsers(): readonly GroupUserBean[] {
    return this.administrator ? [this.administrator, ...this.contacts] : this.contacts
  }

  /** Trimmed, because keyboards leave a space after some names. */
  private getSearchableNames(user: GroupUserBean): readonly string[] {
    return [...new Set([user.username ?? '', this.getDisplayName(user)].map((name) => name.trim()))]
  }

  /**
   * All texts that a user can be found by, one per line. Each is included twice, normalized for partly typed Korean
   * syllables and as written.
   */
  private get searchTexts(): ReadonlyMap<GroupUserBean, string> {
    const { allUsers, pinyin } = this
    return new Map(
      allUsers.map((user) => {
        const names = this.getSearchableNames(user)
        const texts = [...names, user.email ?? '']
        if (pinyin) texts.push(...names.flatMap((name) => [pinyin.full(name), pinyin.initials(name)]))
        return [user, [...texts.map(normalizeForSearch), ...texts.map(foldCaseAndAccents)].join('\n')]
      }),
    )
  }

  private async initPinyin(): Promise<void> {
    const pinyin = await loadPinyin().catch(() => undefined)
    runInAction(() => {
      this.pinyin = pinyin
      this.isReady = true
    })
  }
}
