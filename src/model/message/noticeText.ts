/*
 * Turns a notice's key and variables into a sentence in the loaded language. `noticeText` looks
 * the key up in a table of functions and hands the one it finds a `Notice`, which gives access to
 * the variables and tells whether the signed-in user caused the notice. A function that needs a
 * missing variable throws `MissingVariable`, which ends as undefined, so that a caller can show
 * something else instead of a sentence with a gap. Texts are read from `S.current` at the time of
 * the call, so the language must be loaded before.
 */
import { currentUserId } from '../../core/currentUserId'
import { phrase } from '../../l10n/phrase'
import { S } from '../../l10n/S'
import type { GroupTaskItemsModel } from './GroupChatPlayloadModel'
import type { GroupTranslationModel } from './GroupTranslationModel'

/** The text of a notice in the user's language. Undefined for unknown notices and if a required variable is missing. */
export function noticeText(
  { key = '', variables = {} }: GroupTranslationModel,
  tasks: GroupTaskItemsModel[] = [],
  /** The assistant's name in the group. */
  assistantName = 'Zorvi',
): string | undefined {
  // Checked before the lookup because the key comes from a message and may be any text.
  if (!hasNoticeText(key)) return undefined
  try {
    // A new `Notice` is made for each call, so the result depends on who is signed in at that
    // moment.
    return noticeTexts[key](new Notice(variables, tasks, assistantName))
  } catch (error) {
    // Just the expected failure becomes undefined. Other errors are thrown on, so that a mistake
    // in a text function isn't mistaken for an unknown notice.
    if (error instanceof MissingVariable) return undefined
    throw error
  }
}

/**
 * Derived from the table, so a new entry there extends this type without further changes.
 */
export type NoticeWithText = keyof typeof noticeTexts

/**
 * `Object.hasOwn` rather than `in`: a key such as 'constructor' is inherited by every plain object
 * and would otherwise pass as a notice.
 */
export const hasNoticeText = (key: string): key is NoticeWithText => Object.hasOwn(noticeTexts, key)

/**
 * A class of its own lets `noticeText` tell a missing variable from other errors.
 */
class MissingVariable extends Error {}

class Notice {
  /** The signed-in user caused the notice. */
  readonly isByCurrentUser: boolean

  constructor(
    readonly variables: Record<string, unknown>,
    readonly tasks: GroupTaskItemsModel[],
    readonly assistantName: string,
  ) {
    // Compared without conversion: a numeric `dto_user_id` doesn't match an id that is text.
    this.isByCurrentUser = variables.dto_user_id === currentUserId()
  }

  /**
   * Throwing abandons the whole sentence, so the text functions needn't check for undefined
   * themselves. Use it for variables without which the sentence makes no sense.
   */
  required(name: string): string {
    const text = asText(this.variables[name])
    if (text === undefined) throw new MissingVariable(name)
    return text
  }

  /** The first of these variables that has a value. */
  optional(...names: string[]): string {
    // The order of the names is their priority. An empty text counts as a value: with `username:
    // ''` and `user_name: 'Ben'` the result is '', not 'Ben'. Without any value the result is ''
    // too, and the sentence is still shown.
    return names.map((name) => asText(this.variables[name])).find((text) => text !== undefined) ?? ''
  }
}

/**
 * The entries are functions because `S.current` changes with the language; plain strings would
 * keep the language in which this module was loaded. `satisfies` checks the signatures and still
 * keeps the exact keys, on which `NoticeWithText` relies.
 */
const noticeTexts = {
  game_error: () => S.current.gameError,
  task_completed_successfully: () => S.current.taskCompleted,
  voice_call_started: (notice) => S.current.xxxHasStartedAVoiceCall(notice.required('username')),
  voice_call_ended: () => S.current.voiceCallEnded,
  research_task_limit_reached: () => S.current.yourRequestForTheResearchTaskLimitHasBeenReached,
  slides_task_limit_reached: () => S.current.yourRequestForTheSlideTaskLimitHasBeenReached,
  design_task_limit_reached: () => S.current.yourRequestForTheDesignTaskLimitHasBeenReached,
  no_permission_message: () =>
    S.current.okayINoticedYouDontHaveTheRequiredPermissionsPleaseAskTheOwnerOrAnEditorToDoIt,
  group_rename: (notice) => S.current.xxxChangedTheGroupName(notice.required('username')),
  // Variables are required per branch: for the user's own change `username` may be missing, for
  // somebody else's it may not.
  group_renamed: (notice) =>
    notice.isByCurrentUser
      ? S.current.youChangedTheGroupNameToNewname(notice.required('new_name'))
      : S.current.usernameChangedTheGroupNameToNewName(
          notice.required('username'),
          notice.required('new_name'),
        ),
  task_execution_failed: () => S.current.taskFailed,
  view_pending_tasks: (notice) => S.current.thereAreCurrentlyTotalPendingTasksTask(notice.required('total')),
  delete_pending_tasks: (notice) =>
    S.current.tasksDeletedAsRequestedCurrentPendingTasksRemainingcountWouldYouLikeMeToShowAllPendingTasks(
      notice.required('remaining_count'),
    ),
  createdGroup: () => S.current.youCreatedTheGroup,
  // An empty text is a known notice without words. It differs from undefined, which means that
  // there is no text for the key.
  game_start: () => '',
  game_finished: () => '',
  // Also called by `add_members_self`, so a change here affects both notices.
  official_group: (notice) =>
    notice.isByCurrentUser
      ? S.current.youJoinedTheGroup
      : `${notice.optional('username', 'user_name')} ${S.current.joinedTheGroupChat}`,
  zorvi_updated: () => S.current.zorviInformationUpdatedSuccessfully,
  create_group_success: (notice) =>
    notice.isByCurrentUser
      ? S.current.youCreatedTheGroup
      : S.current.usernameCreatedAGroup(notice.optional('user_name')),
  new_filters_delivered: () => S.current.newFiltersDeliveredCheckItOut,
  game_transition: () => S.current.gameTransition,
  // The order matters: joining a game names the player even if it is the current user, and only
  // then does "you" take precedence over the way of joining. The return type is written out
  // because the body refers to `noticeTexts`, whose inferred type would otherwise depend on
  // itself.
  add_members_self: (notice): string => {
    if (notice.variables.jointype === 'game')
      return phrase.statement(notice.optional('username', 'user_name'), S.current.joinedTheGame)
    if (notice.isByCurrentUser) return S.current.youJoinedTheGroup
    if (notice.variables.jointype === 'official_group') return noticeTexts.official_group(notice)
    return S.current.usernameJoinedTheGroupViaJointype(
      notice.optional('username', 'user_name'),
      joinMethod(notice.variables),
    )
  },
  joinedGroup: () => S.current.youJoinedTheGroup,
  executing_task: (notice) =>
    S.current.zorvinameIsExecutingNicknamesTask(notice.assistantName, notice.optional('username')),
  complete_task: (notice) =>
    S.current.zorvinameHelpedUsernameCompleteATasktypeTask(
      notice.assistantName,
      notice.optional('username'),
      taskTypeName(notice.optional('task_type')),
    ),
  add_members: (notice) =>
    notice.isByCurrentUser
      ? S.current.youInvitedUsernamesToJoinTheGroupChat(notice.required('user_names'))
      : S.current.usernickInvitedUsernamesToJoinTheGroupChat(
          notice.required('user_name'),
          notice.required('user_names'),
        ),
  transfer_group_owner: (notice) =>
    notice.isByCurrentUser
      ? S.current.youAreNowTheGroupManager
      : S.current.usernameIsNowTheGroupManager(notice.required('user_name')),
  message_recall: (notice) =>
    notice.isByCurrentUser
      ? S.current.youRecalledAMessage
      : S.current.usernameRecalledAMessage(notice.required('user_name')),
  pending_tasks_empty: () => S.current.noPendingTasksFoundAllTasksHaveBeenCompleted,
  welcome_to_zorvi: () =>
    S.current.welcomeToZorviGroupChatICanJoinAnytimeToChatCreateMediaOrHelpMakeResearchAndSlidesLetsStartNow +
    S.current.createGroup,
  error_message: () => S.current.oopsZorviZonedOutForASecWannaSayThatAgain,
  bind_phone_number_before_using: () => S.current.phoneNumberNotVerifiedVerifyNowToEnableGroupChat,
  // The sentence needs all five variables; the task lines don't, as `taskWithCost` leaves blanks.
  // Without tasks the text ends with the line break.
  task_execution_limit: (notice) =>
    `${S.current.userUsernameHasInsufficientQuotaSlidesRemainingSlidesremainingcountSlidesRequiredQuotaSlidesplancountResearchRemainingResearchremainingcountResearchRequiredQuotaResearchplancountYouCanChooseTasksWithEnoughQuotaToExecute(
      notice.required('user_name'),
      notice.required('slides_remaining_count'),
      notice.required('slides_plan_count'),
      notice.required('research_remaining_count'),
      notice.required('research_plan_count'),
    )}\n${notice.tasks.map(taskWithCost).join('\n')}`,
} satisfies Record<string, (notice: Notice) => string>

/** Translates the task type, which the back end sends in English. */
function taskTypeName(type: string): string {
  // Built on each call, as the translations depend on the current language.
  const names = new Map([
    ['research', S.current.research],
    ['slides', S.current.slides],
    ['design', S.current.design],
  ])
  // Lower case because the name stands inside a sentence, following the rules of the current
  // language. A type that isn't in the map is shown as it was sent.
  return names.get(type)?.toLocaleLowerCase(S.language) ?? type
}

/** Converts a variable to text. Undefined for values that can't be part of a sentence. */
function asText(value: unknown): string | undefined {
  // An empty list counts as missing, so `required` fails on it instead of leaving empty quotation
  // marks in the sentence.
  if (Array.isArray(value)) return value.length ? value.join(',') : undefined
  // 0, false and '' do have a text. Objects are refused because they would read "[object Object]".
  return value === undefined || value === null || typeof value === 'object' ? undefined : String(value)
}

/**
 * Any other `jointype`, or none at all, is read as discovery.
 */
function joinMethod({ jointype }: Record<string, unknown>): string {
  if (jointype === 'share_code' || jointype === 'invitation') return S.current.invitationCode
  return jointype === 'qr_code' ? S.current.qrCode : S.current.discovery
}

/**
 * Gives "1.Deck(cost:1)" in English. A missing part is left blank, so without an index the line
 * starts with the dot.
 */
const taskWithCost = ({ item_index, title, plan_count }: GroupTaskItemsModel) =>
  `${item_index ?? ''}.${title ?? ''}(${S.current.cost}:${plan_count ?? ''})`
