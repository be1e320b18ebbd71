import { customAvatarUrl } from '../../core/environment/customAvatarUrl'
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
import { type GroupExtension, GroupType, readGroupExtension } from './GroupExtension'
import type { GroupSetInfo } from './GroupSetInfo'
import type { GroupId, ImGroupId } from './ids'
import { PersonaInfo } from './PersonaInfo'
import type { ZorviPersonaModel } from './ZorviPersonaModel'

const groupFields = {
  /** The back end's id, once somebody has asked for it. */
  groupId: undefined as GroupId | undefined,
  /** Empty while nothing is known of the group. */
  name: '',
  /** Addresses of the pictures that stand for the group. */
  avatars: [] as readonly string[],
  /** The assistant counts too; 0 while nobody knows. */
  memberCount: 0,
  /** Who is in it, the assistant too, as the back end lists them; empty until somebody has asked. */
  members: [] as readonly GroupUserBean[],
  /** The signed-in user among them. */
  currentMember: undefined as GroupUserBean | undefined,
  /** What the group is set to, once somebody has asked. */
  settings: undefined as GroupSetInfo | undefined,
  /** What the assistant has made here, the newest first, once somebody has asked. */
  files: undefined as readonly GroupChatFile[] | undefined,
  /** What the back end keeps with the group. */
  extension: {} as GroupExtension,
  /** The user's own group with the assistant: nobody else is there. */
  isZorviGroup: false,
  /** What the assistant is called here; `nameAssistant` changes it. */
  assistantName: '',
  /** Empty for the assistant's usual picture. */
  assistantAvatar: '',
  /** The assistant's character here, once somebody has asked for it. */
  zorviPersona: undefined as ZorviPersonaModel | undefined,

  lastMessage: undefined as ImMessage | undefined,
  unreadCount: 0,
  /** An unread message mentions the user; undefined while nobody has looked. */
  hasUnreadMention: undefined as boolean | undefined,
  isPinned: false,
  isMuted: false,
}

const assistantNameKey = (imGroupId: ImGroupId) => `zorvi-info-nick-${imGroupId}`
const assistantAvatarKey = (imGroupId: ImGroupId) => `zorvi-info-avatar-${imGroupId}`

/**
 * A group, and the user's place in it. There is one object for each, the same for all screens: they get it from
 * `AgoraLogic.groupOf(imGroupId)` and hand it on. Its fields are observable. Whoever learns something new about the
 * group writes it here, in an action, and every screen shows it.
 */
export class GroupChat extends observableFields(groupFields) {
  /** The extension as the messaging service has it. */
  extensionJson = ''
  /** The user has asked to leave, and need not be told of it. */
  isLeaving = false
  /** What has ended it for the user, in words, when others did. */
  removalReason = ''
  /** Where its conversation is open: one page may lie above another. */
  readonly openPages = new Set<RouteEntry | undefined>()
  /** The user is in the group's call. */
  isInCall = false
  /** When the user has left its last call, by this phone's clock. */
  leftCallAt = 0

  constructor(readonly imGroupId: ImGroupId) {
    super()
    const { storage } = locator.find(StorageService)
    this.assistantName = storage.getString(assistantNameKey(imGroupId)) ?? 'Zorvi'
    this.assistantAvatar = storage.getString(assistantAvatarKey(imGroupId)) ?? ''
  }

  /** Its conversation is open, covered or not. */
  get isOpen(): boolean {
    return this.openPages.size > 0
  }

  /** The user is looking at its conversation, perhaps with a dialog or a sheet over it. */
  get isVisible(): boolean {
    return this.openPages.has(navigator.page) && appLifecycle.state === 'resumed'
  }

  /** It is no longer the user's: where it is open, or about to show, that closes with all that was opened from it. */
  closePages(): void {
    const page = navigator.stack.find(
      (entry) =>
        this.openPages.has(entry) || (entry.props as { group?: GroupChat } | undefined)?.group === this,
    )
    if (page) navigator.removeWithRoutesAbove(page)
  }

  /** The members but for the assistant, and for those who only serve it. */
  get humanMembers(): readonly GroupUserBean[] {
    return this.members.filter(({ id, role_id }) => id !== assistantId && role_id !== assistantId)
  }

  /** The assistant as a member. */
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

  /** The game that the group plays. */
  get gameInfo(): Game | undefined {
    return this.extension.game_info
  }

  /** Of a game. */
  get players(): readonly GameMembersInfo[] {
    return this.extension.game_members_info ?? []
  }

  /** Who the assistant speaks as; undefined where it speaks as itself. */
  get personaInfo(): PersonaInfo | undefined {
    const { persona_info } = this.extension
    return persona_info && (PersonaInfo.read(persona_info) ?? PersonaInfo.read({}))
  }

  /** Takes over what the messaging service says of the group. */
  updateFromImGroup({ name, memberCount, extension }: Omit<ImGroup, 'id'>): void {
    this.name = name
    this.memberCount = memberCount
    if (extension === this.extensionJson) return
    this.extensionJson = extension
    this.extension = readGroupExtension(extension)
  }

  /** The phone remembers it: messages show before the members are known. */
  setAssistantProfile(name: string, avatar: string): void {
    this.assistantName = name
    this.assistantAvatar = customAvatarUrl(avatar)
    const { storage } = locator.find(StorageService)
    storage.set(assistantNameKey(this.imGroupId), name)
    storage.set(assistantAvatarKey(this.imGroupId), this.assistantAvatar)
  }
}
