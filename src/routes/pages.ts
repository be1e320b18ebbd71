import { page } from '../core/navigator/page'
import type { Game } from '../model/game/Game'
import type { GameCategory } from '../model/game/gameStates'
import type { GroupChat } from '../model/group/GroupChat'
import type { GroupId, ImGroupId } from '../model/group/ids'
import type { GroupChatMentionUserModel } from '../model/message/GroupChatMentionUserModel'
import type { GroupChatMessageModel } from '../model/message/GroupChatMessageModel'
import type { SearchUserBean } from '../model/person/SearchUserBean'
import type { PlanInfoModel } from '../model/plan/PlanInfoModel'
import type { GroupCreateMessageModel } from '../model/product/GroupCreateMessageModel'
import type { TaskList } from '../model/task/TaskList'
import type { InvitationCenterPageAction } from './InvitationCenterPageAction'

// The pages that others open than their own feature. What a feature opens alone stands in the `pages.ts` of its folder.
// `subscribeMemberPage` and `ShareChatBottomSheet` do more than open, and have files of their own.

// — Conversations and groups

/** A group's conversation. */
export const groupChatMessagePage = page<{ group: GroupChat }>(
  '/GroupChatMessagePage',
  async () => (await import('../chat/GroupChatMessagePage')).GroupChatMessagePage,
)

/** A group's settings. */
export const groupSetPage = page<{ group: GroupChat }>(
  '/GroupSetPage',
  async () => (await import('../groups/settings/GroupSetPage')).GroupSetPage,
)

/** Lets the user pick people: for this group, or for a new one, with which the page closes then. */
export const invitePeoplePage = page<{ group?: GroupChat }, GroupChat>(
  '/InvitePeople',
  async () => (await import('../groups/inviting/InvitePeople')).InvitePeople,
)

/** Lets the user pick the members to call. */
export const groupRtcSelectPeoplePage = page<{ group: GroupChat }>(
  '/GroupRtcSelectPeoplePage',
  async () => (await import('../calls/pick/GroupRtcSelectPeoplePage')).GroupRtcSelectPeoplePage,
)

// — People

/** The card of a member of a group. */
export const personInfoPage = page<{ person: GroupChatMentionUserModel; group: GroupChat }>(
  '/PersonInfoPage',
  async () => (await import('../groups/profile/PersonInfoPage')).PersonInfoPage,
  { kind: 'sheet' },
)

/** Finds anybody by name, number or address, and closes with whom the user has made a contact. */
export const newContactPage = page<object, SearchUserBean>(
  '/NewContactPage',
  async () => (await import('../groups/people/NewContactPage')).NewContactPage,
  { kind: 'sheet' },
)

/** The user's own code, for others to scan. */
export const mineQrcodePage = page(
  '/MineQrcodePage',
  async () => (await import('../account/profile/MineQrcodePage')).MineQrcodePage,
)

/**
 * Reads a code with the camera or from a picture, and goes where it leads. Whose code was scanned becomes a contact;
 * from anywhere else than the contacts, a chat with them opens.
 */
export const qrCodeScanPage = page<{ isFromContacts: boolean }>(
  '/QRCodeScanPage',
  async () => (await import('../links/scan/QRCodeScanPage')).QRCodeScanPage,
)

// — Games

interface GameCenterProps {
  /** The group in whose conversation the game will be announced. It wants one half of the catalogue only. */
  parentGroupId?: ImGroupId
  title?: string
  category?: GameCategory
}

/** The catalogue of games. */
export const gameCenter = page<GameCenterProps>(
  '/GameCenter',
  async () => (await import('../games/catalogue/GameCenter')).GameCenter,
)

export interface GameRoomProps {
  /** Empty when the room has to make the game's group first. */
  groupId: ImGroupId
  /** The group in whose conversation the game is announced. */
  parentGroupId?: ImGroupId | undefined
  /** What is known of it before its group can be asked. */
  game: Game | undefined
  /** 1 when it takes the place of another room, whose music goes on. */
  pushType?: 0 | 1
}

/** Where a game is played. `GameDoor` leads there. */
export const groupChatGamePage = page<GameRoomProps>(
  '/GroupChatGamePage',
  async () => (await import('../games/room/GroupChatGamePage')).GroupChatGamePage,
)

/** Here people give the games a picture of themselves. */
export const createGameCharacterPage = page(
  '/CreateGameCharacterPage',
  async () => (await import('../games/character/CreateGameCharacterPage')).CreateGameCharacterPage,
)

// — What the assistant works on, and has made

/** The assistant's tasks for a group, one by one, and how it works on them. */
export const taskSourcePage = page<{ groupId: GroupId; taskList: TaskList }>(
  '/TaskSourcePage',
  async () => (await import('../tasks/list/TaskSourcePage')).TaskSourcePage,
)

export interface ReportProps {
  /** The card it was opened from, if it was one. */
  message: Pick<GroupChatMessageModel, 'payload'>
  /** What the card knows already; shown until the report is here. */
  product: GroupCreateMessageModel
  /** How far it was read when the phone stopped the app, in pixels. */
  readTo?: number
}

/** A research report, to be read. */
export const reportDetailPage = page<ReportProps>(
  '/ReportDetailPage',
  async () => (await import('../results/report/ReportDetailPage')).ReportDetailPage,
)

/** A slide deck. It is known by its `conversation_id`; `link_url` is what is shared of it. */
export const chatAiSlidesPptPage = page<
  Pick<GroupCreateMessageModel, 'conversation_id' | 'link_url' | 'title' | 'cover'>
>(
  '/ChatAiSlidesPptPage',
  async () => (await import('../results/slides/ChatAiSlidesPptPage')).ChatAiSlidesPptPage,
)

// — The account

/** What the credits were spent on, and where they came from. */
export const subscribeUsageLogPage = page<{ planInfo: PlanInfoModel }>(
  '/SubscribeUsageLogPage',
  async () => (await import('../membership/credits/SubscribeUsageLogPage')).SubscribeUsageLogPage,
)

/** The user's invitation code, what it has earned, and where a friend's code is redeemed. */
export const invitationCenterPage = page<{ action?: InvitationCenterPageAction }>(
  '/InvitationCenterPage',
  async () => (await import('../membership/referrals/InvitationCenterPage')).InvitationCenterPage,
)

/** "enable" offers teen mode, "disable" says that it stands in the way of what the user wanted to open. */
export type TeenModeStatus = 'enable' | 'disable'

export const teenModeDialog = page<{ status: TeenModeStatus }>(
  '/TeenModeDialog',
  async () => (await import('../account/teenMode/TeenModeDialog')).TeenModeDialog,
  { kind: 'dialog' },
)
