import { omitDefaultAvatar } from '../../core/environment/omitDefaultAvatar'
import { navigator, type RouteEntry } from '../../core/navigator/Navigator'
import { observableFields } from '../../core/observableFields'
import { locator } from '../../core/ServiceLocator'
import { StorageService } from '../../core/StorageService'
import type { ImGroup, ImMessage } from '../../platform/im/ImClient'
import { appLifecycle } from '../../platform/lifecycle/appLifecycle'
import type { Game } from '../game/Game'
import type { GameMembersInfo } from '../game/GameCardInfo'
import { assistantId } from '../message/GroupChatMentionUserModel'
import type { GroupUserBean } from '../person/GroupUserBean'
import type { GroupChatFile } from './GroupChatFile'
import { type GroupExtension, GroupType, parseGroupExtension } from './GroupExtension'
import type { GroupSetInfo } from './GroupSetInfo'
import type { GroupId, ImGroupId } from './ids'
import { PersonaInfo } from './PersonaInfo'
import type { ZorviPersonaModel } from './ZorviPersonaModel'

const groupFields = {
  /** The back end's id. Undefined until requested. */
  groupId: undefined as GroupId | undefined,
  /** Empty until known. */
  name: '',
  /** Image URLs that make up the group's avatar. */
  avatars: [] as readonly string[],
  /** Includes the assistant. 0 until known. */
  memberCount: 0,
  /** Includes the assistant, in the back end's order. Empty until loaded. */
  members: [] as readonly GroupUserBean[],
  /** The signed-in user as a member. */
  currentMember: undefined as GroupUserBean | undefined,
  /** Undefined until loaded. */
  settings: undefined as GroupSetInfo | undefined,
  /** Files that the assistant created in this group, newest first. Undefined until loaded. */
  files: undefined as readonly GroupChatFile[] | undefined,
  /** Data that the back end stores with the group. */
  extension: {} as GroupExtension,
  /** The user's private chat with the assistant. */
  isZorviGroup: false,
  /** The assistant's name in this group. Change it with `setAssistantProfile`. */
  assistantName: '',
  /** Empty for the default avatar. */
  assistantAvatar: '',
  /** The assistant's personality in this group. Undefined until loaded. */
  zorviPersona: undefined as ZorviPersonaModel | undefined,

  lastMessage: undefined as ImMessage | undefined,
  unreadCount: 0,
  /** Whether an unread message mentions the user. Undefined until checked. */
  hasUnreadMention: undefined as boolean | undefined,
  isPinned: false,
  isMuted: false,
}

const assistantNameKey = (imGroupId: ImGroupId) => `zorvi-info-nick-${imGroupId}`
const assistantAvatarKey = (imGroupId: ImGroupId) => `zorvi-info-avatar-${imGroupId}`

/**
 * A group, and the user's state in it. All screens share one object per group, which `AgoraLogic.getGroup(imGroupId)`
 * returns. Its fields are observable: change them in an action, and every screen updates.
 */
export class GroupChat extends observableFields(groupFields) {
  /** Raw JSON of `extension`, to detect changes. */
  extensionJson = ''
  /** The user asked to leave the group, so don't notify them when it disappears. */
  isLeaving = false
  /** Message that explains why the user lost access, if others removed them or disbanded the group. */
  removalReason = ''
  /** Pages that show the conversation. The stack can contain several. */
  readonly openPages = new Set<RouteEntry | undefined>()
  /** The user is in the group's call. */
  isInCall = false
  /** When the user last left a call of this group, by this device's clock. */
  leftCallAt = 0

  constructor(readonly imGroupId: ImGroupId) {
    super()
    const { storage } = locator.find(StorageService)
    this.assistantName = storage.getString(assistantNameKey(imGroupId)) ?? 'Zorvi'
    this.assistantAvatar = storage.getString(assistantAvatarKey(imGroupId)) ?? ''
  }

  /** Whether the conversation is open, even if other pages cover it. */
  get isOpen(): boolean {
    return this.openPages.size > 0
  }

  /** Whether the user is looking at the conversation. A dialog or sheet may cover it. */
  get isVisible(): boolean {
    return this.openPages.has(navigator.page) && appLifecycle.state === 'resumed'
  }

  /**
   * Closes the conversation and everything opened from it, after the user lost access to the group. Also checks
   * `props`, because a page that has only just been opened isn't in `openPages` yet.
   */
  closePages(): void {
    const page = navigator.stack.find(
      (entry) =>
        this.openPages.has(entry) || (entry.props as { group?: GroupChat } | undefined)?.group === this,
    )
    if (page) navigator.removeWithRoutesAbove(page)
  }

  /** All members except the assistant and its helpers, whose role is the assistant's id. */
  get humanMembers(): readonly GroupUserBean[] {
    return this.members.filter(({ id, role_id }) => id !== assistantId && role_id !== assistantId)
  }

  get assistant(): GroupUserBean | undefined {
    return this.members.find(({ id }) => id === assistantId)
  }

  /** One of `GroupType`. */
  get type(): number {
    return this.extension.group_type ?? GroupType.ordinary
  }

  get isGame(): boolean {
    return this.type === GroupType.game
  }

  get gameInfo(): Game | undefined {
    return this.extension.game_info
  }

  /** Empty unless this is a game. */
  get players(): readonly GameMembersInfo[] {
    return this.extension.game_members_info ?? []
  }

  /** The persona that the assistant speaks as. Undefined if it speaks as itself, empty if the data is invalid. */
  get personaInfo(): PersonaInfo | undefined {
    const { persona_info } = this.extension
    return persona_info && (PersonaInfo.read(persona_info) ?? PersonaInfo.read({}))
  }

  updateFromImGroup({ name, memberCount, extension }: Omit<ImGroup, 'id'>): void {
    this.name = name
    this.memberCount = memberCount
    if (extension === this.extensionJson) return
    this.extensionJson = extension
    this.extension = parseGroupExtension(extension)
  }

  /** Also stores the profile on the device, because messages show before the members are loaded. */
  setAssistantProfile(name: string, avatar: string): void {
    this.assistantName = name
    this.assistantAvatar = omitDefaultAvatar(avatar)
    const { storage } = locator.find(StorageService)
    storage.set(assistantNameKey(this.imGroupId), name)
    storage.set(assistantAvatarKey(this.imGroupId), this.assistantAvatar)
  }
}
