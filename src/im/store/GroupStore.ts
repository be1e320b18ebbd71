import {
  action,
  compareShallow,
  computed,
  makeObservable,
  observable,
  observableRef,
  runInAction,
} from 'mobx'
import { searchable } from '../../core/format/searchable'
import { GroupChat } from '../../model/group/GroupChat'
import { GroupType, readGroupExtension } from '../../model/group/GroupExtension'
import type { ImGroupId } from '../../model/group/ids'
import type { ZorviPersonaModel } from '../../model/group/ZorviPersonaModel'
import type { ImConversation, ImMessage } from '../../platform/im/ImClient'
import { picture } from '../../ui/pictures/picture'
import type { IsarGroupChat } from '../IsarGroupChat'

/** All, plots, characters. */
export type GroupFilter = 0 | 2 | 3

/** The user's groups: the one object of each, and which of them the list shows in which order. */
export class GroupStore {
  /** Pinned ones first, then the latest message first. */
  conversationList: readonly GroupChat[] = []
  /** Until this is true, the list shows the groups of the last time, `filterIsarGroupList`. */
  listLoaded = false
  isarGroupList: readonly IsarGroupChat[] = []
  filterType: GroupFilter = 0
  searchKeyword = ''
  /** The user's own group with the assistant; undefined until it is known. */
  zorviGroup: GroupChat | undefined

  private readonly groups = new Map<ImGroupId, GroupChat>()

  // The groups' fields by group id, for who has no more than that.
  readonly groupNameMap = this.fieldOf((group) => group.name)
  readonly groupAvatarMap = this.fieldOf((group) => group.avatars)
  readonly groupTypeMap = this.fieldOf((group) => group.type)
  readonly gameInfoMap = this.fieldOf((group) => group.gameInfo)
  readonly gameMembersInfoMap = this.fieldOf((group) => group.players)
  readonly personaInfoMap = this.fieldOf((group) => group.personaInfo)
  readonly lastMessageMap = this.fieldOf((group) => group.lastMessage)
  readonly unreadCountMap = this.fieldOf((group) => group.unreadCount)
  readonly mentionMeMap = this.fieldOf((group) => group.isMentioned)
  readonly silenceMap = this.fieldOf((group) => (group.isMuted ? '1' : undefined))

  constructor() {
    makeObservable<this, 'place' | 'wanted'>(this, {
      conversationList: observableRef,
      listLoaded: observable,
      isarGroupList: observableRef,
      filterType: observable,
      searchKeyword: observable,
      zorviGroup: observableRef,
      filterConversationList: computed,
      searchConversationList: computed,
      filterIsarGroupList: computed,
      searchIsarGroupList: computed,
      unreadTotal: computed,
      wanted: computed,
      setZorviGroup: action,
      show: action,
      takeIn: action,
      showAll: action,
      showKept: action,
      place: action,
      drop: action,
      filterTargetGroups: action,
      filterGroups: action,
    })
  }

  /** The group's one object. Where the app knows nothing of the group yet, it goes by the given name. */
  groupOf(imGroupId: ImGroupId, name = ''): GroupChat {
    let group = this.groups.get(imGroupId)
    if (!group) {
      group = new GroupChat(imGroupId)
      this.groups.set(imGroupId, group)
    }
    if (name && !group.name) runInAction(() => Object.assign(group, { name }))
    return group
  }

  /** Empty until it is known. */
  get zorviGroupId(): ImGroupId {
    return this.zorviGroup?.imGroupId ?? ''
  }

  get zorviPersonaModel(): ZorviPersonaModel | undefined {
    return this.zorviGroup?.zorviPersona
  }

  setZorviGroup(imGroupId: ImGroupId): void {
    if (imGroupId === this.zorviGroupId) return
    if (this.zorviGroup) this.zorviGroup.isZorvi = false
    this.zorviGroup = imGroupId ? this.groupOf(imGroupId) : undefined
    if (this.zorviGroup) this.zorviGroup.isZorvi = true
  }

  /** Ids of those that fill the screen when the app opens. */
  get firstGroups(): ImGroupId[] {
    const others = this.conversationList.filter((group) => passes(group, 0))
    return [this.zorviGroupId, ...others.slice(0, 12).map(({ imGroupId }) => imGroupId)].filter(Boolean)
  }

  get filterConversationList(): readonly GroupChat[] {
    return this.conversationList.filter((group) => passes(group, this.filterType))
  }

  get searchConversationList(): readonly GroupChat[] {
    return this.filterConversationList.filter(({ name }) => this.isFound(name))
  }

  get filterIsarGroupList(): readonly IsarGroupChat[] {
    const { filterType, zorviGroupId } = this
    return this.isarGroupList
      .filter(({ groupAgoraId, extension = '' }) => {
        const isZorvi = groupAgoraId === zorviGroupId
        return passes({ isZorvi, extension: readGroupExtension(extension) }, filterType)
      })
      .sort(inOrder)
  }

  get searchIsarGroupList(): readonly IsarGroupChat[] {
    return this.filterIsarGroupList.filter(({ groupName }) => this.isFound(groupName))
  }

  get isSearch(): boolean {
    return this.searchKeyword !== ''
  }

  /** Also without a search. */
  isFound(name: string): boolean {
    return searchable(name).includes(this.wanted)
  }

  /** Muted groups don't count. */
  get unreadTotal(): number {
    let total = 0
    for (const { unreadCount, isMuted } of this.conversationList) if (!isMuted) total += unreadCount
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
    const moved: GroupChat[] = []
    const justPinned: GroupChat[] = []
    for (const conversation of conversations) {
      const group = this.groupOf(conversation.id)
      const { isPinned, lastMessage } = group
      this.describe(group, conversation)
      const isListed = this.conversationList.includes(group)
      if (isListed && !isPinned && group.isPinned) justPinned.push(group)
      if (!isListed || isPinned !== group.isPinned || lastMessage?.id !== group.lastMessage?.id)
        moved.push(group)
    }
    if (moved.length > 0) this.place(moved, justPinned)
  }

  /** Takes over what the phone knows of these conversations, for `showAll`. */
  takeIn(conversations: readonly ImConversation[]): GroupChat[] {
    return conversations.map((conversation) => {
      const group = this.groupOf(conversation.id)
      this.describe(group, conversation)
      return group
    })
  }

  /** Shows these groups and no others, but for what has come or gone since `before` was the list. */
  showAll(groups: readonly GroupChat[], before = this.conversationList): void {
    const [past, now] = [new Set(before), new Set(this.conversationList)]
    const isUnchanged = (group: GroupChat) => past.has(group) === now.has(group)
    const list = groups
      .filter(isUnchanged)
      .concat(this.conversationList.filter((group) => !isUnchanged(group)))
      .sort(inOrder)
    if (!compareShallow(this.conversationList, list)) this.conversationList = list
    this.listLoaded ||= list.length > 0 || this.hasGroupsHere
  }

  /** The phone has all groups. Until then nobody can say that there are none. */
  protected get hasGroupsHere(): boolean {
    return true
  }

  /** Shows the groups of the last time, until the phone's messages are read. */
  showKept(kept: readonly IsarGroupChat[]): void {
    this.isarGroupList = kept
    for (const { groupAgoraId, groupName, extension = '', ...more } of kept) {
      const group = this.groupOf(groupAgoraId)
      if (this.listLoaded || this.conversationList.includes(group)) continue
      group.takeOver({ name: groupName, memberCount: 0, extension })
      Object.assign(group, more)
    }
  }

  /** The group is gone from the list, and with it what was known of its messages. */
  drop(imGroupId: ImGroupId): void {
    const group = this.groupOf(imGroupId)
    this.conversationList = this.conversationList.filter((other) => other !== group)
    this.isarGroupList = this.isarGroupList.filter(({ groupAgoraId }) => groupAgoraId !== imGroupId)
    const nothing = { lastMessage: undefined, unreadCount: 0, isMentioned: undefined }
    Object.assign(group, nothing, { isPinned: false, isMuted: false })
  }

  /** Kept: each letter goes through all groups. */
  private get wanted(): string {
    return searchable(this.searchKeyword)
  }

  private describe(group: GroupChat, conversation: ImConversation): void {
    const { extension: notes, latestMessage, latestReceivedMessage, isPinned } = conversation
    const marked = Number(notes.isRead === '0')
    group.lastMessage = latestMessage
    const unreadCount = latestReceivedMessage || marked ? conversation.unreadCount + marked : 0
    group.unreadCount = unreadCount
    if (unreadCount === 0 && group.isMentioned) group.isMentioned = false
    group.isPinned = isPinned
    group.isMuted = notes.silence === '1'
    if (conversation.group) {
      group.takeOver(conversation.group)
      group.avatars = [avatarOf(group)]
      return
    }
    group.name ||= conversation.name ?? ''
    if (group.avatars.length === 0 && conversation.avatar) group.avatars = [conversation.avatar]
  }

  /** Those that have moved go where they belong; a group that has just been pinned goes before all others. */
  private place(moved: readonly GroupChat[], justPinned: readonly GroupChat[]): void {
    const compare = (a: GroupChat, b: GroupChat) =>
      Number(justPinned.includes(b)) - Number(justPinned.includes(a)) || inOrder(a, b)

    const isMoved = new Set(moved)
    const waiting = moved.toSorted(compare)
    const list: GroupChat[] = []
    for (const other of this.conversationList) {
      if (isMoved.has(other)) continue
      while (waiting[0] && compare(waiting[0], other) < 0) list.push(waiting.shift()!)
      list.push(other)
    }
    list.push(...waiting)
    if (!compareShallow(this.conversationList, list)) this.conversationList = list
  }

  private fieldOf<T>(read: (group: GroupChat) => T) {
    return {
      get: (imGroupId: ImGroupId): T => read(this.groupOf(imGroupId)),
      values: (): T[] => [...this.groups.values()].map(read),
    }
  }
}

function avatarOf({ type, isGame, isZorvi, extension, assistantAvatar }: GroupChat): string {
  const { group_avatar_url: avatar, thumbnail } = extension
  if (isGame && thumbnail) return thumbnail
  if (avatar) return avatar
  if (type !== GroupType.assistant && !isZorvi) return picture('ic_default_group_avatar')
  return assistantAvatar || picture('ic_group_zovri_avatar')
}

function passes(
  { isZorvi, extension }: Pick<GroupChat, 'isZorvi' | 'extension'>,
  filter: GroupFilter,
): boolean {
  const { group_type: type = GroupType.ordinary, game_info } = extension
  if (isZorvi) return false
  if (type === GroupType.ordinary) return filter === 0
  if (type !== GroupType.game) return false
  return filter === 0 || game_info?.gameCategory === categories[filter]
}

const categories = { 2: 'script', 3: 'persona' }

const inOrder = (a: Ordered, b: Ordered) =>
  Number(b.isPinned) - Number(a.isPinned) ||
  (b.lastMessage?.serverTime ?? 0) - (a.lastMessage?.serverTime ?? 0)

interface Ordered {
  isPinned: boolean
  lastMessage?: ImMessage | undefined
}
