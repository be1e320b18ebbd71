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

// Pages that are opened by other features than their own. A page that only its own feature opens is declared in the
// `pages.ts` of its folder. `plansPage` and `ShareChatBottomSheet` contain logic and have their own files.

// — Conversations and groups

/** Open it with `JumpUtils.jumpToGroupChat`, which also clears the notification and remembers the open chat. */
export const chatPage = page<{ group: GroupChat }>(
  '/GroupChatMessagePage',
  async () => (await import('../chat/GroupChatMessagePage')).GroupChatMessagePage,
)

/** Group settings. */
export const groupSettingsPage = page<{ group: GroupChat }>(
  '/GroupSetPage',
  async () => (await import('../groups/settings/GroupSetPage')).GroupSetPage,
)

/** Invites people to this group. Without a group, creates one and resolves to it. */
export const invitePeoplePage = page<{ group?: GroupChat }, GroupChat>(
  '/InvitePeople',
  async () => (await import('../groups/inviting/InvitePeople')).InvitePeople,
)

/** Lets the user pick the members to call. */
export const callMemberPickerPage = page<{ group: GroupChat }>(
  '/GroupRtcSelectPeoplePage',
  async () => (await import('../calls/pick/GroupRtcSelectPeoplePage')).GroupRtcSelectPeoplePage,
)

// — People

/** Profile of a group member. */
export const memberProfilePage = page<{ person: GroupChatMentionUserModel; group: GroupChat }>(
  '/PersonInfoPage',
  async () => (await import('../groups/profile/PersonInfoPage')).PersonInfoPage,
  { kind: 'sheet' },
)

/** Searches users by name, phone number or email address. Resolves to the user who was added as a contact. */
export const addContactPage = page<object, SearchUserBean>(
  '/NewContactPage',
  async () => (await import('../groups/people/NewContactPage')).NewContactPage,
  { kind: 'sheet' },
)

/** The user's own QR code, for others to scan. */
export const ownQrCodePage = page(
  '/MineQrcodePage',
  async () => (await import('../account/profile/MineQrcodePage')).MineQrcodePage,
)

/**
 * Scans a QR code with the camera or from an image and follows it. Scanning a user's code adds them as a contact, and
 * opens a chat with them unless `isFromContacts` is true.
 */
export const qrCodeScanPage = page<{ isFromContacts: boolean }>(
  '/QRCodeScanPage',
  async () => (await import('../links/scan/QRCodeScanPage')).QRCodeScanPage,
)

// — Games

interface GameCenterProps {
  /** The group in whose conversation the game will be announced. Only one category is shown then. */
  parentGroupId?: ImGroupId
  title?: string
  category?: GameCategory
}

/** The catalog of games. */
export const gameCatalogPage = page<GameCenterProps>(
  '/GameCenter',
  async () => (await import('../games/catalog/GameCenter')).GameCenter,
)

export interface GameRoomProps {
  /** Empty if the room has to create the game's group first. */
  groupId: ImGroupId
  /** The group in whose conversation the game is announced. */
  parentGroupId?: ImGroupId | undefined
  /** Known details of the game, until its group has been loaded. */
  game: Game | undefined
  /** 1 if the room replaces another one. The music keeps playing then. */
  pushType?: 0 | 1
}

/** The room where a game is played. Open it with `GameLauncher`. */
export const gameRoomPage = page<GameRoomProps>(
  '/GroupChatGamePage',
  async () => (await import('../games/room/GroupChatGamePage')).GroupChatGamePage,
)

/** Lets users create the avatar that represents them in games. */
export const gameAvatarPage = page(
  '/CreateGameCharacterPage',
  async () => (await import('../games/character/CreateGameCharacterPage')).CreateGameCharacterPage,
)

// — The assistant's tasks and results

/** The assistant's tasks for a group, with the steps of each task. */
export const runningTasksPage = page<{ groupId: GroupId; taskList: TaskList }>(
  '/TaskSourcePage',
  async () => (await import('../tasks/list/TaskSourcePage')).TaskSourcePage,
)

export interface ReportProps {
  /** The message whose card opened the report, if any. */
  message: Pick<GroupChatMessageModel, 'payload'>
  /** Details from the card, shown until the report has loaded. */
  product: GroupCreateMessageModel
  /** Scroll position in pixels when the phone killed the app. */
  readTo?: number
}

/** A research report. */
export const reportPage = page<ReportProps>(
  '/ReportDetailPage',
  async () => (await import('../results/report/ReportDetailPage')).ReportDetailPage,
)

/** A slide deck, identified by its `conversation_id`. `link_url` is the link for sharing it. */
export const slideDeckPage = page<
  Pick<GroupCreateMessageModel, 'conversation_id' | 'link_url' | 'title' | 'cover'>
>(
  '/ChatAiSlidesPptPage',
  async () => (await import('../results/slides/ChatAiSlidesPptPage')).ChatAiSlidesPptPage,
)

// — The account

/** History of earned and spent credits. */
export const creditHistoryPage = page<{ planInfo: PlanInfoModel }>(
  '/SubscribeUsageLogPage',
  async () => (await import('../membership/credits/SubscribeUsageLogPage')).SubscribeUsageLogPage,
)

/** Shows the user's referral code and its rewards, and lets them redeem a friend's code. */
export const referralPage = page<{ action?: InvitationCenterPageAction }>(
  '/InvitationCenterPage',
  async () => (await import('../membership/referrals/InvitationCenterPage')).InvitationCenterPage,
)

/** "enable" offers to turn on teen mode, "disable" says that it blocks what the user wanted to open. */
export type TeenModeStatus = 'enable' | 'disable'

export const teenModeDialog = page<{ status: TeenModeStatus }>(
  '/TeenModeDialog',
  async () => (await import('../account/teenMode/TeenModeDialog')).TeenModeDialog,
  { kind: 'dialog' },
)
