import { randomInt, randomUUID } from 'node:crypto'
import { accountIdFromIm, imUserId } from '../messaging/imUserId'
import type { Messaging } from '../messaging/Messaging'
import type { Collection, Store } from '../Store'
import { groupRoles } from '../settings/groupRoles'
import { defaultGroupAvatarUrl } from './drawDefaultGroupAvatar'

/** The assistant is a member of every group, under this id. */
export const assistantId = '0'

export interface Member {
  userId: string
  roleId: string
  /** The person's name in this group, where it has one of its own. */
  alias?: string
  /** Gets no notifications of it. */
  isMuted?: boolean
  /** Was brought by somebody else, and has written nothing here: nobody learns from it how to reach them. */
  isUnasked?: boolean
}

export interface Group {
  id: string
  /** The same group in the messaging service: fifteen digits, for every group. */
  imId: string
  name: string
  /** Nobody has named it: it goes by the names of its people. */
  isUnnamed?: boolean
  /** One of `GroupType`; an ordinary group has none. */
  type?: number
  avatarUrl?: string
  members: Member[]
  /** Who was sent away, and who only took part when they left: a code doesn't undo that. */
  former?: Record<string, 'removed' | 'viewer'>
  assistant: { nickname: string; avatarUrl: string }
  /** The assistant's traits here: option keys by "MBTI", "Zodiac", "Gender" and "Tone". */
  persona: Record<string, string>
  /** What the app reads from the group besides, by its own keys. */
  extension: Record<string, unknown>
  shareCode: string
  /** The group in whose conversation a game was started, by its id. */
  parentId?: string
  isDiscoverable: boolean
  createdAt: string
  updatedAt: string
}

/** People in one group, at most. */
const maxGroupMembers = 2000

/** The product's groups. The messaging service is kept in step; notices in the conversation are the caller's. */
export class Groups {
  private readonly groups: Collection<Group>
  private readonly idsByImId = new Map<string, string>()
  /** The codes of groups that are gone: who still has one is to know why it leads nowhere. */
  private readonly disbandedCodes: Collection<true>
  private readonly beforeLeaveListeners = new Set<(group: Group, userId: string) => void>()
  private readonly leftListeners = new Set<(group: Group) => void>()

  constructor(
    store: Store,
    private readonly messaging: Messaging,
  ) {
    this.groups = store.collection('groups')
    this.disbandedCodes = store.collection('groups.gone')
    messaging.notesOf = (userId, imId) => {
      const member = this.byImId(imId)?.members.find((member) => imUserId(member.userId) === userId)
      return member?.isMuted === undefined ? undefined : { silence: member.isMuted ? '1' : '0' }
    }
    messaging.onMessage(({ groupId, from }) => {
      const group = this.byImId(groupId)
      const member = group?.members.find(({ userId }) => userId === accountIdFromIm(from))
      if (group && member?.isUnasked) this.updateMember(group.id, member.userId, { isUnasked: false })
    })
    for (const { id, imId } of this.groups.all()) this.idsByImId.set(imId, id)
  }

  /** Called when somebody is about to go, or to be sent away. */
  onBeforeLeave(listener: (group: Group, userId: string) => void): void {
    this.beforeLeaveListeners.add(listener)
  }

  /** Called when somebody has gone, with the group as it was before: it may have gone with them. */
  onLeft(listener: (group: Group) => void): void {
    this.leftListeners.add(listener)
  }

  all(): Group[] {
    return this.groups.all()
  }

  byId(id: string): Group | undefined {
    return this.groups.get(id)
  }

  byImId(imId: string): Group | undefined {
    return this.byId(this.idsByImId.get(imId) ?? '')
  }

  byShareCode(code: string): Group | 'gone' | undefined {
    const group = code ? this.all().find(({ shareCode }) => shareCode === code) : undefined
    return group ?? (this.disbandedCodes.get(code) ? 'gone' : undefined)
  }

  ofUser(userId: string): Group[] {
    return this.all().filter((group) => isMember(group, userId))
  }

  /** The people in it, without the assistant. */
  membersWithoutAssistant(group: Group): Member[] {
    return group.members.filter(({ userId }) => userId !== assistantId)
  }

  /** Everybody in the groups of this person who lets them read there how to reach them. */
  usersWithVisibleContact(userId: string): Set<string> {
    const people = this.ofUser(userId).flatMap((group) => this.membersWithoutAssistant(group))
    return new Set(people.filter((member) => !member.isUnasked).map((member) => member.userId))
  }

  hasRoomFor(group: Group, count: number): boolean {
    return this.membersWithoutAssistant(group).length + count <= maxGroupMembers
  }

  create(
    ownerId: string,
    name: string,
    { members = [], ...details }: Partial<Omit<Group, 'members'>> & { members?: string[] } = {},
  ): Group {
    const now = new Date().toISOString()
    const group: Group = {
      id: randomUUID(),
      imId: this.newImId(),
      name,
      members: [
        { userId: ownerId, roleId: groupRoles.owner.role_id },
        { userId: assistantId, roleId: groupRoles.editor.role_id },
      ],
      assistant: { nickname: 'Zorvi', avatarUrl: '/pictures/ic_group_zovri_avatar.svg' },
      persona: {},
      extension: {},
      shareCode: randomUUID().slice(0, 8),
      isDiscoverable: false,
      createdAt: now,
      updatedAt: now,
      ...(details.type === undefined && { avatarUrl: defaultGroupAvatarUrl(this.all().length) }),
      ...details,
    }
    this.groups.put(group.id, group)
    this.idsByImId.set(group.imId, group.id)
    this.messaging.createRoom({ id: group.imId, name, extension: extensionOf(group) })
    this.messaging.addMembers(group.imId, [assistantId, ownerId].map(imUserId), imUserId(ownerId))
    this.addMembers(group.id, members, ownerId)
    return this.byId(group.id)!
  }

  addMembers(
    id: string,
    userIds: string[],
    inviterId: string,
    roleOf: (userId: string) => string = () => groupRoles.editor.role_id,
  ): void {
    const group = this.byId(id)!
    const added = [...new Set(userIds)].filter((userId) => !isMember(group, userId))
    if (added.length === 0) return
    const members = added.map((userId) => ({
      userId,
      roleId: roleOf(userId),
      ...(userId !== inviterId && { isUnasked: true }),
    }))
    const former = Object.entries(group.former ?? {}).filter(([userId]) => !added.includes(userId))
    this.groups.put(id, {
      ...group,
      members: [...group.members, ...members],
      former: Object.fromEntries(former),
    })
    this.messaging.addMembers(group.imId, added.map(imUserId), imUserId(inviterId), group.name)
  }

  /**
   * A group without people goes with its last one. One without an owner gets the member of the longest standing, who
   * is returned.
   */
  removeMember(id: string, userId: string, isSentAway = false): Member | undefined {
    for (const listener of this.beforeLeaveListeners) listener(this.byId(id)!, userId)
    const before = this.byId(id)!
    const heir = this.removeAndReassignOwner(id, userId, isSentAway)
    for (const listener of this.leftListeners) listener(before)
    return heir
  }

  private removeAndReassignOwner(id: string, userId: string, isSentAway: boolean): Member | undefined {
    const group = this.byId(id)!
    const members = group.members.filter((member) => member.userId !== userId)
    const rest: Group = { ...group, members }
    if (isSentAway) rest.former = { ...group.former, [userId]: 'removed' }
    else if (roleIn(group, userId) === 'viewer') rest.former = { ...group.former, [userId]: 'viewer' }
    const people = this.membersWithoutAssistant(rest)
    if (people.length === 0) {
      this.disband(id)
      return undefined
    }
    this.groups.put(id, rest)
    this.messaging.removeMember(group.imId, imUserId(userId))
    if (people.some((member) => roleIn(rest, member.userId) === 'owner')) return undefined
    const heir = people.find((member) => roleIn(rest, member.userId) === 'editor') ?? people[0]!
    this.updateMember(id, heir.userId, { roleId: groupRoles.owner.role_id })
    return heir
  }

  updateMember(id: string, userId: string, change: Partial<Omit<Member, 'userId'>>): void {
    const group = this.byId(id)!
    const members = group.members.map((member) =>
      member.userId === userId ? { ...member, ...change } : member,
    )
    this.groups.put(id, { ...group, members })
  }

  setMuted(id: string, userId: string, isMuted: boolean): void {
    this.updateMember(id, userId, { isMuted })
    this.messaging.refreshNotes(this.byId(id)!.imId, imUserId(userId))
  }

  /** Members change by the operations above. */
  update(id: string, change: Partial<Omit<Group, 'id' | 'imId' | 'members'>>): void {
    const group = { ...this.byId(id)!, ...change, updatedAt: new Date().toISOString() }
    this.groups.put(id, group)
    this.messaging.updateRoom(group.imId, { name: group.name, extension: extensionOf(group) })
  }

  disband(id: string): void {
    const group = this.byId(id)!
    this.groups.delete(id)
    this.disbandedCodes.put(group.shareCode, true)
    this.idsByImId.delete(group.imId)
    this.messaging.destroyRoom(group.imId)
  }

  /** For an account that is deleted, once it is a member of nothing. */
  removeUser(userId: string): void {
    for (const group of this.all()) {
      const { [userId]: note, ...former } = group.former ?? {}
      if (note) this.groups.put(group.id, { ...group, former })
    }
  }

  private newImId(): string {
    const id = String(randomInt(100_000_000, 999_999_999)) + String(randomInt(100_000, 999_999))
    return this.byImId(id) ? this.newImId() : id
  }
}

/** What somebody's role lets them do: owners remove people, viewers only take part. */
export function roleIn(group: Group, userId: string): 'owner' | 'editor' | 'viewer' | undefined {
  const roleId = group.members.find((member) => member.userId === userId)?.roleId
  const roles = ['owner', 'editor', 'viewer'] as const
  return roles.find((role) => groupRoles[role].role_id === roleId)
}

export const isMember = (group: Group, userId: string) =>
  group.members.some((member) => member.userId === userId)

/** What the app reads with the group in the messaging service. */
const extensionOf = ({ type, avatarUrl, extension }: Group) =>
  JSON.stringify({ group_type: type, group_avatar_url: avatarUrl, ...extension })
