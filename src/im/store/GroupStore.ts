import {
  action,
  compareShallow,
  compareStructural,
  computed,
  makeObservable,
  type ObservableMap,
  observable,
  observableRef,
} from 'mobx'
import { inAppLogUtil } from '../../core/inAppLogUtil'
import { locator } from '../../core/ServiceLocator'
import { StorageService } from '../../core/StorageService'
import { PersonaInfo } from '../../model/group/PersonaInfo'
import type { ZorviPersonaModel } from '../../model/group/ZorviPersonaModel'
import type { ImConversation, ImGroup, ImMessage } from '../../platform/im/ImClient'
import { picture } from '../../ui/pictures/picture'
import type { IsarGroupChat } from '../IsarGroupChat'
import { GroupType, readGroupExtension } from '../readGroupExtension'

/** All, plots, characters. */
export type GroupFilter = 0 | 2 | 3

/** What a place in the list stands for. All that changes with the messages is in the maps. */
export interface ListedConversation
  extends Pick<ImConversation, 'id' | 'type' | 'name' | 'avatar' | 'isPinned'> {
  /** The narrowest filter that shows it; the others are opened from elsewhere. */
  filter?: GroupFilter
}

/**
 * The user's group conversations as the screens show them. Each map has one entry a group, under its id in the
 * messaging service: news of one group redraw one row.
 */
export class GroupStore {
  /** Pinned ones first, then the latest message first. */
  conversationList: readonly ListedConversation[] = []
  /** Until this is true, the list shows the groups of the last time, `filterIsarGroupList`. */
  listLoaded = false
  isarGroupList: readonly IsarGroupChat[] = []
  filterType: GroupFilter = 0
  searchKeyword = ''

  readonly groupNameMap = mapOf<string>()
  /** Addresses of the pictures that stand for a group. */
  readonly groupAvatarMap = mapOf<string[]>()
  readonly groupTypeMap = mapOf<number>()
  readonly gameInfoMap = mapOf<Record<string, unknown>>()
  readonly gameMembersInfoMap = mapOf<Record<string, unknown>[]>()
  readonly personaInfoMap = mapOf<PersonaInfo>()
  readonly lastMessageMap = mapOf<ImMessage | undefined>()
  readonly unreadCountMap = mapOf<number>()
  /** An unread message mentions the user. */
  readonly mentionMeMap = mapOf<boolean>()
  /** "1" for each muted group, and no entry for the others. */
  readonly silenceMap = mapOf<string>()

  /** The user's own group with the assistant; empty until it is known. */
  zorviGroupId = ''
  zorviPersonaModel?: ZorviPersonaModel

  constructor() {
    makeObservable<this, 'place'>(this, {
      conversationList: observableRef,
      listLoaded: observable,
      isarGroupList: observableRef,
      filterType: observable,
      searchKeyword: observable,
      zorviGroupId: observable,
      zorviPersonaModel: observableRef,
      filterConversationList: computed,
      searchConversationList: computed,
      filterIsarGroupList: computed,
      searchIsarGroupList: computed,
      unreadTotal: computed,
      show: action,
      takeIn: action,
      showAll: action,
      place: action,
      drop: action,
      getGroupExtension: action,
      filterTargetGroups: action,
      filterGroups: action,
    })
  }

  /** Ids of those that fill the screen when the app opens. */
  get firstGroups(): string[] {
    const { conversationList, zorviGroupId } = this
    const others = conversationList.filter(({ id, filter }) => id !== zorviGroupId && passes(filter, 0))
    return [zorviGroupId, ...others.slice(0, 12).map(({ id }) => id)].filter(Boolean)
  }

  get filterConversationList(): readonly ListedConversation[] {
    const { filterType, zorviGroupId } = this
    return this.conversationList.filter(({ id, filter }) => id !== zorviGroupId && passes(filter, filterType))
  }

  get searchConversationList(): readonly ListedConversation[] {
    return this.filterConversationList.filter(({ id, name }) =>
      this.isFound(this.groupNameMap.get(id) ?? name ?? ''),
    )
  }

  get filterIsarGroupList(): readonly IsarGroupChat[] {
    const { filterType, zorviGroupId } = this
    return this.isarGroupList
      .filter((group) => group.groupAgoraId !== zorviGroupId && passes(filterOf(group.extension), filterType))
      .sort((a, b) => inOrder(a.isPinned, a.lastMessage, b.isPinned, b.lastMessage))
  }

  get searchIsarGroupList(): readonly IsarGroupChat[] {
    return this.filterIsarGroupList.filter(({ groupName }) => this.isFound(groupName))
  }

  get isSearch(): boolean {
    return this.searchKeyword !== ''
  }

  /** Also without a search. */
  isFound(name: string): boolean {
    return name.toLowerCase().includes(this.searchKeyword.toLowerCase())
  }

  /** Muted groups don't count. */
  get unreadTotal(): number {
    let total = 0
    for (const { id } of this.conversationList) {
      const count = this.unreadCountMap.get(id)
      if (count && !this.silenceMap.has(id)) total += count
    }
    return total
  }

  get hasUnread(): boolean {
    return this.unreadTotal > 0
  }

  filterTargetGroups(filter: GroupFilter): void {
    this.filterType = filter
  }

  /** Searches what the filter shows; an empty text ends the search. */
  filterGroups(keyword: string): void {
    // Keyboards put a space after the words that they offer.
    this.searchKeyword = keyword.trim()
  }

  /** Shows what the phone knows of these conversations now; the others stay as they are. */
  show(conversations: readonly ImConversation[]): void {
    const moved: ListedConversation[] = []
    for (const conversation of conversations) {
      const { id, isPinned, latestMessage } = conversation
      const known = this.conversationList.find((other) => other.id === id)
      const isMoved = known?.isPinned !== isPinned || this.lastMessageMap.get(id)?.id !== latestMessage?.id
      this.describe(conversation)
      const entry = listed(conversation)
      const hasChanged = !compareStructural(known, entry)
      if (isMoved) moved.push(known && !hasChanged ? known : entry)
      else if (hasChanged) {
        this.conversationList = this.conversationList.map((other) => (other === known ? entry : other))
      }
    }
    if (moved.length > 0) this.place(moved)
  }

  /** What the phone knows of these conversations, for `showAll`. */
  takeIn(conversations: readonly ImConversation[]): ListedConversation[] {
    for (const conversation of conversations) this.describe(conversation)
    return conversations.map(listed)
  }

  /** Shows these conversations and no others, but for what has come, changed or gone since `before` was the list. */
  showAll(entries: readonly ListedConversation[], before = this.conversationList): void {
    const [past, now] = [byId(before), byId(this.conversationList)]
    const isUnchanged = ({ id }: ListedConversation) => past.get(id) === now.get(id)
    // Equal rows stay the same ones, or all of them would be drawn anew.
    const known = (entry: ListedConversation) =>
      compareStructural(now.get(entry.id), entry) ? now.get(entry.id)! : entry
    const list = entries
      .filter(isUnchanged)
      .map(known)
      .concat(this.conversationList.filter((entry) => !isUnchanged(entry)))
      .sort((a, b) => this.inOrder(a, b))
    if (!compareShallow(this.conversationList, list)) this.conversationList = list
    this.listLoaded = true
  }

  /** The group is gone from the list, and with it what was known of its messages. */
  drop(id: string): void {
    this.conversationList = this.conversationList.filter((other) => other.id !== id)
    this.isarGroupList = this.isarGroupList.filter((other) => other.groupAgoraId !== id)
    const { unreadCountMap, lastMessageMap, groupAvatarMap, mentionMeMap, silenceMap } = this
    for (const map of [unreadCountMap, lastMessageMap, groupAvatarMap, mentionMeMap, silenceMap])
      map.delete(id)
  }

  /** What the back end keeps with the group, which the store remembers by the way. */
  getGroupExtension({ id, extension }: Pick<ImGroup, 'id' | 'extension'>): Record<string, unknown> {
    const details = readGroupExtension(extension)
    const { group_type: type = GroupType.ordinary, game_info, persona_info } = details
    if (!Number.isInteger(type)) {
      inAppLogUtil.logError(`agora: 群组类型转换错误:${type}`)
      return {}
    }
    put(this.personaInfoMap, id, persona_info ? this.getGroupExtensionForAi(details) : undefined)
    put(this.groupTypeMap, id, type === GroupType.ordinary ? undefined : (type as number))
    put(this.gameInfoMap, id, isObject(game_info) ? game_info : undefined)
    return details
  }

  /** Who the assistant speaks as; an empty record when it speaks as itself. */
  getGroupExtensionForAi({ persona_info }: Record<string, unknown>): PersonaInfo {
    try {
      return PersonaInfo.fromJson(persona_info ?? {})
    } catch {
      return PersonaInfo.fromJson({})
    }
  }

  private describe(conversation: ImConversation): void {
    const { id, group, extension, latestMessage, latestReceivedMessage } = conversation
    put(this.lastMessageMap, id, latestMessage)
    const marked = Number(extension.isRead === '0')
    const unread = latestReceivedMessage || marked ? conversation.unreadCount + marked : 0
    this.unreadCountMap.set(id, unread)
    if (unread === 0 && this.mentionMeMap.get(id)) this.mentionMeMap.set(id, false)
    if (extension.silence === '1') this.silenceMap.set(id, '1')
    else this.silenceMap.delete(id)
    if (!group) return
    this.groupNameMap.set(id, group.name)
    const details = this.getGroupExtension(group)
    put(this.groupAvatarMap, id, [this.avatarOf(id, details)])
    const { game_members_info: members } = details
    if (Array.isArray(members)) put(this.gameMembersInfoMap, id, members.filter(isObject))
  }

  private avatarOf(id: string, details: Record<string, unknown>): string {
    const { group_type: type, group_avatar_url: avatar, thumbnail } = details
    if (type === GroupType.game && typeof thumbnail === 'string' && thumbnail !== '') return thumbnail
    if (typeof avatar === 'string' && avatar !== '') return avatar
    if (type !== GroupType.assistant && id !== this.zorviGroupId) return picture('ic_default_group_avatar')
    return locator.find(StorageService).getZorviAvatar(id) || picture('ic_group_zovri_avatar')
  }

  /** Those that have moved go where they belong; a group that has just been pinned goes before all others. */
  private place(moved: readonly ListedConversation[]): void {
    const before = new Map(this.conversationList.map(({ id, isPinned }) => [id, isPinned]))
    const isJustPinned = ({ id, isPinned }: ListedConversation) => isPinned && before.get(id) === false
    const inOrder = (a: ListedConversation, b: ListedConversation) =>
      Number(isJustPinned(b)) - Number(isJustPinned(a)) || this.inOrder(a, b)

    const ids = new Set(moved.map(({ id }) => id))
    const waiting = moved.toSorted(inOrder)
    const list: ListedConversation[] = []
    for (const other of this.conversationList) {
      if (ids.has(other.id)) continue
      while (waiting[0] && inOrder(waiting[0], other) < 0) list.push(waiting.shift()!)
      list.push(other)
    }
    list.push(...waiting)
    if (list.some((entry, place) => entry !== this.conversationList[place])) this.conversationList = list
  }

  private inOrder(a: ListedConversation, b: ListedConversation): number {
    return inOrder(a.isPinned, this.lastMessageMap.get(a.id), b.isPinned, this.lastMessageMap.get(b.id))
  }
}

const byId = (list: readonly ListedConversation[]) => new Map(list.map((entry) => [entry.id, entry]))

const mapOf = <T>(): ObservableMap<string, T> => observable.map<string, T>([], { deep: false })

/** An equal value is not news; most groups have no entry in most maps. */
function put<T>(map: ObservableMap<string, T>, id: string, value: T | undefined): void {
  if (value === undefined) map.delete(id)
  else if (!map.has(id) || !compareStructural(map.get(id), value)) map.set(id, value)
}

const listed = ({ id, type, name, avatar, isPinned, group }: ImConversation): ListedConversation => ({
  id,
  type,
  name,
  avatar,
  isPinned,
  filter: filterOf(group?.extension),
})

function filterOf(extension = ''): GroupFilter | undefined {
  const { group_type: type = GroupType.ordinary, game_info: game } = readGroupExtension(extension)
  if (type === GroupType.ordinary || typeof type !== 'number') return 0
  if (type !== GroupType.game) return undefined
  const category = isObject(game) ? game.game_category : undefined
  return category === 'script' ? 2 : category === 'persona' ? 3 : 0
}

const passes = (filter: GroupFilter | undefined, chosen: GroupFilter) =>
  filter !== undefined && (chosen === 0 || chosen === filter)

function inOrder(
  isPinned: boolean,
  latest: ImMessage | undefined,
  isOtherPinned: boolean,
  otherLatest: ImMessage | undefined,
): number {
  return (
    Number(isOtherPinned) - Number(isPinned) || (otherLatest?.serverTime ?? 0) - (latest?.serverTime ?? 0)
  )
}

const isObject = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value)
