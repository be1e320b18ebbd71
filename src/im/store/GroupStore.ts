import {
  action,
  compareShallow,
  computed,
  makeObservable,
  observable,
  observableRef,
  runInAction,
} from 'mobx'
import { normalizeForSearch } from '../../core/format/normalizeForSearch'
import { GroupChat } from '../../model/group/GroupChat'
import { GroupType, readGroupExtension } from '../../model/group/GroupExtension'
import type { ImGroupId } from '../../model/group/ids'
import type { ZorviPersonaModel } from '../../model/group/ZorviPersonaModel'
import type { ImConversation, ImMessage } from '../../platform/im/ImClient'
import { svgUrl } from '../../ui/pictures/svgUrl'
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
  readonly groupNameMap = this.createFieldMap((group) => group.name)
  readonly groupAvatarMap = this.createFieldMap((group) => group.avatars)
  readonly groupTypeMap = this.createFieldMap((group) => group.type)
  readonly gameInfoMap = this.createFieldMap((group) => group.gameInfo)
  readonly gameMembersInfoMap = this.createFieldMap((group) => group.players)
  readonly personaInfoMap = this.createFieldMap((group) => group.personaInfo)
  readonly lastMessageMap = this.createFieldMap((group) => group.lastMessage)
  readonly unreadCountMap = this.createFieldMap((group) => group.unreadCount)
  readonly mentionMeMap = this.createFieldMap((group) => group.hasUnreadMention)
  readonly silenceMap = this.createFieldMap((group) => (group.isMuted ? '1' : undefined))

  constructor() {
    makeObservable<this, 'moveInList' | 'normalizedKeyword'>(this, {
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
      normalizedKeyword: computed,
      setZorviGroup: action,
      updateConversations: action,
      updateGroups: action,
      setConversationList: action,
      setCachedGroups: action,
      moveInList: action,
      removeFromList: action,
      filterTargetGroups: action,
      filterGroups: action,
    })
  }

  /** The group's one object. Where the app knows nothing of the group yet, it goes by the given name. */
  getGroup(imGroupId: ImGroupId, name = ''): GroupChat {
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
    if (this.zorviGroup) this.zorviGroup.isZorviGroup = false
    this.zorviGroup = imGroupId ? this.getGroup(imGroupId) : undefined
    if (this.zorviGroup) this.zorviGroup.isZorviGroup = true
  }

  /** Ids of those that fill the screen when the app opens. */
  get topGroupIds(): ImGroupId[] {
    const others = this.conversationList.filter((group) => matchesFilter(group, 0))
    return [this.zorviGroupId, ...others.slice(0, 12).map(({ imGroupId }) => imGroupId)].filter(Boolean)
  }

  get filterConversationList(): readonly GroupChat[] {
    return this.conversationList.filter((group) => matchesFilter(group, this.filterType))
  }

  get searchConversationList(): readonly GroupChat[] {
    return this.filterConversationList.filter(({ name }) => this.matchesSearch(name))
  }

  get filterIsarGroupList(): readonly IsarGroupChat[] {
    const { filterType, zorviGroupId } = this
    return this.isarGroupList
      .filter(({ groupAgoraId, extension = '' }) => {
        const isZorviGroup = groupAgoraId === zorviGroupId
        return matchesFilter({ isZorviGroup, extension: readGroupExtension(extension) }, filterType)
      })
      .sort(compareGroups)
  }

  get searchIsarGroupList(): readonly IsarGroupChat[] {
    return this.filterIsarGroupList.filter(({ groupName }) => this.matchesSearch(groupName))
  }

  get isSearch(): boolean {
    return this.searchKeyword !== ''
  }

  /** Also without a search. */
  matchesSearch(name: string): boolean {
    return normalizeForSearch(name).includes(this.normalizedKeyword)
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
  updateConversations(conversations: readonly ImConversation[]): void {
    const moved: GroupChat[] = []
    const justPinned: GroupChat[] = []
    for (const conversation of conversations) {
      const group = this.getGroup(conversation.id)
      const { isPinned, lastMessage } = group
      this.updateGroup(group, conversation)
      const isListed = this.conversationList.includes(group)
      if (isListed && !isPinned && group.isPinned) justPinned.push(group)
      if (!isListed || isPinned !== group.isPinned || lastMessage?.id !== group.lastMessage?.id)
        moved.push(group)
    }
    if (moved.length > 0) this.moveInList(moved, justPinned)
  }

  /** Takes over what the phone knows of these conversations, for `showAll`. */
  updateGroups(conversations: readonly ImConversation[]): GroupChat[] {
    return conversations.map((conversation) => {
      const group = this.getGroup(conversation.id)
      this.updateGroup(group, conversation)
      return group
    })
  }

  /** Shows these groups and no others, but for what has come or gone since `before` was the list. */
  setConversationList(groups: readonly GroupChat[], before = this.conversationList): void {
    const [past, now] = [new Set(before), new Set(this.conversationList)]
    const isUnchanged = (group: GroupChat) => past.has(group) === now.has(group)
    const list = groups
      .filter(isUnchanged)
      .concat(this.conversationList.filter((group) => !isUnchanged(group)))
      .sort(compareGroups)
    if (!compareShallow(this.conversationList, list)) this.conversationList = list
    this.listLoaded ||= list.length > 0 || this.hasSyncedGroups
  }

  /** The phone has all groups. Until then nobody can say that there are none. */
  protected get hasSyncedGroups(): boolean {
    return true
  }

  /** Shows the groups of the last time, until the phone's messages are read. */
  setCachedGroups(kept: readonly IsarGroupChat[]): void {
    this.isarGroupList = kept
    for (const { groupAgoraId, groupName, extension = '', ...more } of kept) {
      const group = this.getGroup(groupAgoraId)
      if (this.listLoaded || this.conversationList.includes(group)) continue
      group.updateFromImGroup({ name: groupName, memberCount: 0, extension })
      Object.assign(group, more)
    }
  }

  /** The group is gone from the list, and with it what was known of its messages. */
  removeFromList(imGroupId: ImGroupId): void {
    const group = this.getGroup(imGroupId)
    this.conversationList = this.conversationList.filter((other) => other !== group)
    this.isarGroupList = this.isarGroupList.filter(({ groupAgoraId }) => groupAgoraId !== imGroupId)
    const nothing = { lastMessage: undefined, unreadCount: 0, hasUnreadMention: undefined }
    Object.assign(group, nothing, { isPinned: false, isMuted: false })
  }

  /** Kept: each letter goes through all groups. */
  private get normalizedKeyword(): string {
    return normalizeForSearch(this.searchKeyword)
  }

  private updateGroup(group: GroupChat, conversation: ImConversation): void {
    const { extension: notes, latestMessage, latestReceivedMessage, isPinned } = conversation
    const marked = Number(notes.isRead === '0')
    group.lastMessage = latestMessage
    const unreadCount = latestReceivedMessage || marked ? conversation.unreadCount + marked : 0
    group.unreadCount = unreadCount
    if (unreadCount === 0 && group.hasUnreadMention) group.hasUnreadMention = false
    group.isPinned = isPinned
    group.isMuted = notes.silence === '1'
    if (conversation.group) {
      group.updateFromImGroup(conversation.group)
      group.avatars = [avatarOf(group)]
      return
    }
    group.name ||= conversation.name ?? ''
    if (group.avatars.length === 0 && conversation.avatar) group.avatars = [conversation.avatar]
  }

  /** Those that have moved go where they belong; a group that has just been pinned goes before all others. */
  private moveInList(moved: readonly GroupChat[], justPinned: readonly GroupChat[]): void {
    const compare = (a: GroupChat, b: GroupChat) =>
      Number(justPinned.includes(b)) - Number(justPinned.includes(a)) || compareGroups(a, b)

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

  private createFieldMap<T>(read: (group: GroupChat) => T) {
    return {
      get: (imGroupId: ImGroupId): T => read(this.getGroup(imGroupId)),
      values: (): T[] => [...this.groups.values()].map(read),
    }
  }
}

function avatarOf({ type, isGame, isZorviGroup, extension, assistantAvatar }: GroupChat): string {
  const { group_avatar_url: avatar, thumbnail } = extension
  if (isGame && thumbnail) return thumbnail
  if (avatar) return avatar
  if (type !== GroupType.assistant && !isZorviGroup) return svgUrl('ic_default_group_avatar')
  return assistantAvatar || svgUrl('ic_group_zovri_avatar')
}

function matchesFilter(
  { isZorviGroup, extension }: Pick<GroupChat, 'isZorviGroup' | 'extension'>,
  filter: GroupFilter,
): boolean {
  const { group_type: type = GroupType.ordinary, game_info } = extension
  if (isZorviGroup) return false
  if (type === GroupType.ordinary) return filter === 0
  if (type !== GroupType.game) return false
  return filter === 0 || game_info?.gameCategory === categories[filter]
}

const categories = { 2: 'script', 3: 'persona' }

const compareGroups = (a: SortableGroup, b: SortableGroup) =>
  Number(b.isPinned) - Number(a.isPinned) ||
  (b.lastMessage?.serverTime ?? 0) - (a.lastMessage?.serverTime ?? 0)

interface SortableGroup {
  isPinned: boolean
  lastMessage?: ImMessage | undefined
}
