import { randomInt, randomUUID } from 'node:crypto'
import { imUserId } from '../messaging/imUserId'
import type { Messaging } from '../messaging/Messaging'
import type { Collection, Store } from '../Store'
import { groupRoles } from '../settings/groupRoles'
import { defaultGroupAvatarUrl } from './drawDefaultGroupAvatar'

/** The assistant is a member of every group, under this id. */
export const assistantId = '0'

export interface Member {
  userId: string
  roleId: string
  /** Nickname in this group. */
  alias?: string
  /** Gets no notifications from this group. */
  isMuted?: boolean
}

export interface Group {
  id: string
  /** Id in the messaging service. Always fifteen digits. */
  imId: string
  name: string
  /** The name is generated from the members' names. */
  isUnnamed?: boolean
  /** A `GroupType`, or undefined for an ordinary group. */
  type?: number
  avatarUrl?: string
  members: Member[]
  /** Former members who were removed or were viewers. Joining again with a code doesn't lift these restrictions. */
  former?: Record<string, 'removed' | 'viewer'>
  assistant: { nickname: string; avatarUrl: string }
  /** Selected traits of the assistant in this group, by "MBTI", "Zodiac", "Gender" and "Tone". */
  persona: Record<string, string>
  /** Additional data for the app, with its own keys. */
  extension: Record<string, unknown>
  shareCode: string
  /** Id of the group in which this game was started. */
  parentId?: string
  isDiscoverable: boolean
  createdAt: string
  updatedAt: string
}

const maxGroupMembers = 2000

/** Zorvi's groups, kept in sync with the messaging service. Callers post the notices about changes. */
export class Groups {
  private readonly groups: Collection<Group>
  private readonly idsByImId = new Map<string, string>()
  /** Share codes of disbanded groups, so that users learn why a code no longer works. */
  private readonly disbandedCodes: Collection<true>
  private readonly beforeLeaveListeners = new Set<(group: Group, userId: string) => void>()
  private readonly leftListeners = new Set<(group: Group, userId: string) => void>()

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
    for (const { id, imId } of this.groups.all()) this.idsByImId.set(imId, id)
  }

  /** Called before a member leaves or is removed. */
  onBeforeLeave(listener: (group: Group, userId: string) => void): void {
    this.beforeLeaveListeners.add(listener)
  }

  /** Called after a member has left, with the previous state of the group, which may no longer exist. */
  onLeft(listener: (group: Group, userId: string) => void): void {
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

  /** The group in which a game was started, if the user is a member of it. */
  parentVisibleTo(userId: string, { parentId = '' }: Group): Group | undefined {
    const parent = this.byId(parentId)
    return parent && isMember(parent, userId) ? parent : undefined
  }

  ofUser(userId: string): Group[] {
    return this.all().filter((group) => isMember(group, userId))
  }

  membersWithoutAssistant(group: Group): Member[] {
    return group.members.filter(({ userId }) => userId !== assistantId)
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
    const newUserIds = [...new Set(userIds)].filter((userId) => !isMember(group, userId))
    if (newUserIds.length === 0) return
    const newMembers = newUserIds.map((userId) => ({ userId, roleId: roleOf(userId) }))
    const former = Object.entries(group.former ?? {}).filter(([userId]) => !newUserIds.includes(userId))
    this.groups.put(id, {
      ...group,
      members: [...group.members, ...newMembers],
      former: Object.fromEntries(former),
    })
    this.messaging.addMembers(group.imId, newUserIds.map(imUserId), imUserId(inviterId), group.name)
  }

  /**
   * Disbands the group if this was the last member. If it was the owner, returns the new one: the longest-standing
   * editor, or else the longest-standing viewer.
   */
  removeMember(id: string, userId: string, isKicked = false): Member | undefined {
    for (const listener of this.beforeLeaveListeners) listener(this.byId(id)!, userId)
    const groupBefore = this.byId(id)!
    const newOwner = this.removeAndReassignOwner(id, userId, isKicked)
    for (const listener of this.leftListeners) listener(groupBefore, userId)
    return newOwner
  }

  private removeAndReassignOwner(id: string, userId: string, isKicked: boolean): Member | undefined {
    const group = this.byId(id)!
    const members = group.members.filter((member) => member.userId !== userId)
    const remaining: Group = { ...group, members }
    if (isKicked) remaining.former = { ...group.former, [userId]: 'removed' }
    else if (roleIn(group, userId) === 'viewer') remaining.former = { ...group.former, [userId]: 'viewer' }
    const remainingMembers = this.membersWithoutAssistant(remaining)
    if (remainingMembers.length === 0) {
      this.disband(id)
      return undefined
    }
    this.groups.put(id, remaining)
    this.messaging.removeMember(group.imId, imUserId(userId))
    if (remainingMembers.some((member) => roleIn(remaining, member.userId) === 'owner')) return undefined
    const newOwner =
      remainingMembers.find((member) => roleIn(remaining, member.userId) === 'editor') ?? remainingMembers[0]!
    this.updateMember(id, newOwner.userId, { roleId: groupRoles.owner.role_id })
    return newOwner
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
    this.messaging.markNotesChanged(this.byId(id)!.imId, imUserId(userId))
  }

  /** Doesn't change members. Use the methods above for that. */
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

  /** Removes a deleted user, who has already left all groups, from the lists of former members. */
  forgetFormerMember(userId: string): void {
    for (const group of this.all()) {
      const { [userId]: status, ...former } = group.former ?? {}
      if (status) this.groups.put(group.id, { ...group, former })
    }
  }

  private newImId(): string {
    const id = String(randomInt(100_000_000, 999_999_999)) + String(randomInt(100_000, 999_999))
    return this.byImId(id) ? this.newImId() : id
  }
}

/** Owners can remove members, editors can change the group, and viewers can only chat. */
export function roleIn(group: Group, userId: string): 'owner' | 'editor' | 'viewer' | undefined {
  const roleId = group.members.find((member) => member.userId === userId)?.roleId
  const roles = ['owner', 'editor', 'viewer'] as const
  return roles.find((role) => groupRoles[role].role_id === roleId)
}

export const isMember = (group: Group, userId: string) =>
  group.members.some((member) => member.userId === userId)

/** Group data that the app gets from the messaging service. */
const extensionOf = ({ type, avatarUrl, extension }: Group) =>
  JSON.stringify({ group_type: type, group_avatar_url: avatarUrl, ...extension })
