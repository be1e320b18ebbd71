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
import { GroupType, parseGroupExtension } from '../../model/group/GroupExtension'
import type { ImGroupId } from '../../model/group/ids'
import type { ZorviPersonaModel } from '../../model/group/ZorviPersonaModel'
import type { ImConversation, ImMessage } from '../../platform/im/ImClient'
import { svgUrl } from '../../ui/pictures/svgUrl'
import type { IsarGroupChat } from '../IsarGroupChat'

/** Filters of the list of chats. */
export const groupFilter = { all: 0, plots: 2, characters: 3 } as const
export type GroupFilter = (typeof groupFilter)[keyof typeof groupFilter]

/** Enough to fill the screen. */
const maxTopGroups = 12

/** The user's groups, each with a single shared object, and the sorted and filtered list of chats. */
export class GroupStore {
  /** Pinned groups first, then sorted by the latest message. */
  conversationList: readonly GroupChat[] = []
  /** Until this is true, the list shows the cached groups in `filterIsarGroupList`. */
  listLoaded = false
  isarGroupList: readonly IsarGroupChat[] = []
  filterType: GroupFilter = groupFilter.all
  searchKeyword = ''
  /** The user's own group with the assistant; undefined until it is known. */
  zorviGroup: GroupChat | undefined

  private readonly groups = new Map<ImGroupId, GroupChat>()

  // Fields of the groups by group id, for code that doesn't have the group object.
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

  /** Returns the group's only object. `name` is used until the actual name is known. */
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

  /** Ids of the groups that fill the first screen. */
  get topGroupIds(): ImGroupId[] {
    const others = this.conversationList.filter((group) => matchesFilter(group, groupFilter.all))
    return [this.zorviGroupId, ...others.slice(0, maxTopGroups).map(({ imGroupId }) => imGroupId)].filter(
      Boolean,
    )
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
        return matchesFilter({ isZorviGroup, extension: parseGroupExtension(extension) }, filterType)
      })
      .sort(compareGroups)
  }

  get searchIsarGroupList(): readonly IsarGroupChat[] {
    return this.filterIsarGroupList.filter(({ groupName }) => this.matchesSearch(groupName))
  }

  get isSearch(): boolean {
    return this.searchKeyword !== ''
  }

  /** True for all names if there's no search. */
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

  /** Searches within the current filter. An empty text ends the search. */
  filterGroups(keyword: string): void {
    // On-screen keyboards add a space after a suggested word.
    this.searchKeyword = keyword.trim()
  }

  /** Updates these conversations and their positions in the list. Doesn't change the others. */
  updateConversations(conversations: readonly ImConversation[]): void {
    const moved: GroupChat[] = []
    const justPinned: GroupChat[] = []
    for (const conversation of conversations) {
      const group = this.getGroup(conversation.id)
      const { isPinned: wasPinned, lastMessage: previousMessage } = group
      this.updateGroup(group, conversation)
      const isListed = this.conversationList.includes(group)
      const wasJustPinned = !wasPinned && group.isPinned
      // Compares times, because a message that was written offline gets a later one when it's sent.
      const hasNewPosition =
        wasPinned !== group.isPinned || previousMessage?.serverTime !== group.lastMessage?.serverTime
      if (isListed && wasJustPinned) justPinned.push(group)
      if (!isListed || hasNewPosition) moved.push(group)
    }
    if (moved.length > 0) this.moveInList(moved, justPinned)
  }

  /** Updates the groups of these conversations, but not the list. Pass the result to `setConversationList`. */
  updateGroups(conversations: readonly ImConversation[]): GroupChat[] {
    return conversations.map((conversation) => {
      const group = this.getGroup(conversation.id)
      this.updateGroup(group, conversation)
      return group
    })
  }

  /** Replaces the list. Groups added since `previousList` stay, and groups removed since then don't come back. */
  setConversationList(groups: readonly GroupChat[], previousList = this.conversationList): void {
    const [previous, current] = [new Set(previousList), new Set(this.conversationList)]
    const wasAddedOrRemoved = (group: GroupChat) => previous.has(group) !== current.has(group)
    const list = groups
      .filter((group) => !wasAddedOrRemoved(group))
      .concat(this.conversationList.filter(wasAddedOrRemoved))
      .sort(compareGroups)
    if (!compareShallow(this.conversationList, list)) this.conversationList = list
    this.listLoaded ||= list.length > 0 || this.hasSyncedGroups
  }

  /** Whether this device has all groups. Until then, an empty list doesn't mean that the user has none. */
  protected get hasSyncedGroups(): boolean {
    return true
  }

  /** Shows the cached groups until the conversations are loaded. */
  setCachedGroups(cachedGroups: readonly IsarGroupChat[]): void {
    this.isarGroupList = cachedGroups
    for (const { groupAgoraId, groupName, extension = '', ...otherFields } of cachedGroups) {
      const group = this.getGroup(groupAgoraId)
      if (this.listLoaded || this.conversationList.includes(group)) continue
      group.updateFromImGroup({ name: groupName, memberCount: 0, extension })
      Object.assign(group, otherFields)
    }
  }

  /** Removes the group from the list, and resets what depends on its messages. */
  removeFromList(imGroupId: ImGroupId): void {
    const group = this.getGroup(imGroupId)
    this.conversationList = this.conversationList.filter((other) => other !== group)
    this.isarGroupList = this.isarGroupList.filter(({ groupAgoraId }) => groupAgoraId !== imGroupId)
    const noMessages = { lastMessage: undefined, unreadCount: 0, hasUnreadMention: undefined }
    Object.assign(group, noMessages, { isPinned: false, isMuted: false })
  }

  /** Computed once per keystroke, not for each group. */
  private get normalizedKeyword(): string {
    return normalizeForSearch(this.searchKeyword)
  }

  private updateGroup(group: GroupChat, conversation: ImConversation): void {
    const { extension, latestMessage, latestReceivedMessage, isPinned } = conversation
    // Marking a group as unread counts like one unread message.
    const manualUnreadCount = Number(extension.isRead === '0')
    group.lastMessage = latestMessage
    const canBeUnread = Boolean(latestReceivedMessage || manualUnreadCount)
    const unreadCount = canBeUnread ? conversation.unreadCount + manualUnreadCount : 0
    group.unreadCount = unreadCount
    if (unreadCount === 0 && group.hasUnreadMention) group.hasUnreadMention = false
    group.isPinned = isPinned
    group.isMuted = extension.silence === '1'
    if (conversation.group) {
      group.updateFromImGroup(conversation.group)
      group.avatars = [avatarOf(group)]
      return
    }
    group.name ||= conversation.name ?? ''
    if (group.avatars.length === 0 && conversation.avatar) group.avatars = [conversation.avatar]
  }

  /** Moves groups to their new positions in the list. Groups that were just pinned go to the top. */
  private moveInList(moved: readonly GroupChat[], justPinned: readonly GroupChat[]): void {
    const compare = (a: GroupChat, b: GroupChat) =>
      Number(justPinned.includes(b)) - Number(justPinned.includes(a)) || compareGroups(a, b)

    const movedSet = new Set(moved)
    const groupsToInsert = moved.toSorted(compare)
    const list: GroupChat[] = []
    for (const other of this.conversationList) {
      if (movedSet.has(other)) continue
      while (groupsToInsert[0] && compare(groupsToInsert[0], other) < 0) list.push(groupsToInsert.shift()!)
      list.push(other)
    }
    list.push(...groupsToInsert)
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
  if (type === GroupType.ordinary) return filter === groupFilter.all
  if (type !== GroupType.game) return false
  return filter === groupFilter.all || game_info?.gameCategory === gameCategoryByFilter[filter]
}

const gameCategoryByFilter = { [groupFilter.plots]: 'script', [groupFilter.characters]: 'persona' }

const compareGroups = (a: SortableGroup, b: SortableGroup) =>
  Number(b.isPinned) - Number(a.isPinned) ||
  (b.lastMessage?.serverTime ?? 0) - (a.lastMessage?.serverTime ?? 0)

interface SortableGroup {
  isPinned: boolean
  lastMessage?: ImMessage | undefined
}
