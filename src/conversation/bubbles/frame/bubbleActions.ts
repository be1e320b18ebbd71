import { eventBus } from '../../../core/EventBus'
import { MessageRecalled } from '../../../core/events/MessageRecalled'
import { showCopiedSuccessToast } from '../../../core/feedback/toastUtil'
import { locator } from '../../../core/ServiceLocator'
import { S } from '../../../l10n/S'
import type { GroupChatMessageModel } from '../../../model/message/GroupChatMessageModel'
import { textToCopy } from '../../../model/message/textToCopy'
import { clipboard } from '../../../platform/clipboard/clipboard'
import { serverClock } from '../../../platform/serverClock'
import { ShareChatBottomSheet } from '../../../routes/ShareChatBottomSheet'
import { DialogUtils } from '../../../ui/dialogs/DialogUtils'
import { FeedbackLogic } from '../../../ui/dialogs/FeedbackLogic'
import { markdownToPlainText } from '../../../ui/markdown/markdownToPlainText'
import type { Conversation } from '../../Conversation'
import { EmojiHelper } from '../../reactions/EmojiHelper'
import { MessageLikeController } from '../../reactions/MessageLikeController'
import {
  type MessageItemVerticalType,
  MessageLongTapVerticalTools,
} from '../longPress/MessageLongTapVerticalTools'

/** In ms. Only whole minutes count, so the limit of ten minutes ends after eleven. */
const recallTimeout = 11 * 60_000

/** Messages can be recalled until the timeout, and as long as they haven't been sent. */
export function canRecall(
  { sendStatus, writtenAt }: GroupChatMessageModel,
  now = serverClock.now(),
): boolean {
  const isUnsent = sendStatus !== undefined && sendStatus !== 'success'
  return isUnsent || (writtenAt !== undefined && now - writtenAt < recallTimeout)
}

/**
 * True if the menu offers to copy the message. Titles can't be copied, except for the name of a shared template, which
 * users may want to send to the assistant.
 */
function hasCopyableText({ body, content, isGenerateTemp }: GroupChatMessageModel): boolean {
  if (body.kind === 'files') return content !== ''
  if (body.kind === 'template') return !isGenerateTemp
  return ['text', 'voice', 'sceneTransfer', 'search', 'tasks'].includes(body.kind)
}

/** Returns the items of the message menu, in display order. */
export function getMessageMenuItems(
  message: GroupChatMessageModel,
  { isGameRoom, userId }: Pick<Conversation, 'isGameRoom' | 'userId'>,
): MessageItemVerticalType[] {
  if (isGameRoom) return ['copy']
  const isRecallable = message.getRoleEnum(userId) === 'me' && canRecall(message)
  const commonActions = [...(isRecallable ? (['recall'] as const) : []), 'report' as const]
  // Game invitations are only meant for this group, so they can't be quoted or forwarded.
  if (message.body.kind === 'game') return commonActions
  return [...(hasCopyableText(message) ? (['copy'] as const) : []), 'quote', 'forward', ...commonActions]
}

/** Opens the menu of a message. New messages are held back until it is closed. */
export async function openMessageMenu(
  bubble: HTMLElement,
  message: GroupChatMessageModel,
  conversation: Conversation,
): Promise<void> {
  const { group, isGameRoom, userId } = conversation
  const { imGroupId } = group
  eventBus.fire('showCustomOverlay')
  const currentSelectEmoIndex = await EmojiHelper.getSelectedIndexFromIsar(
    message.imMessageId ?? '',
    imGroupId,
  )
  // The message is no longer on the screen.
  if (!bubble.isConnected) return eventBus.fire('hideCustomOverlay')
  const stopWatchingRecalls = eventBus.on(MessageRecalled, ({ messages }) => {
    if (messages.some(({ id }) => id === message.imMessageId)) MessageLongTapVerticalTools.hideCustomOverlay()
  })
  await MessageLongTapVerticalTools.showCustomOverlay(bubble, {
    isMe: message.getRoleEnum(userId) === 'me',
    items: getMessageMenuItems(message, conversation),
    currentSelectEmoIndex,
    onDismiss: () => eventBus.fire('hideCustomOverlay'),
    onItemTap: (action) => void actions[action](message, conversation),
    // No reactions in game rooms and on game invitations.
    onEmoSelect:
      isGameRoom || message.body.kind === 'game'
        ? undefined
        : (emoji) => void MessageLikeController.instance.messageVote(message, imGroupId, emoji),
  })
  stopWatchingRecalls()
}

type Action = (message: GroupChatMessageModel, conversation: Conversation) => void | Promise<void>

/** Removes Markdown, which only the assistant's answers contain. */
function getTextToCopy(message: GroupChatMessageModel): string {
  const text = textToCopy(message)
  return message.isByAssistant && message.body.kind !== 'tasks' ? markdownToPlainText(text) : text
}

const actions: Record<MessageItemVerticalType, Action> = {
  quote(message, { controller }) {
    controller.quotedMessage = message
  },
  async copy(message) {
    const text = getTextToCopy(message)
    if (text && (await clipboard.write(text))) showCopiedSuccessToast(S.current.copied)
  },
  recall: (message, { controller }) => controller.sender.recallMessageFromServer(message),
  forward: (message) => ShareChatBottomSheet.show(message, { showShare: false }),
  report() {
    // Nothing is sent, because a report couldn't say which message it is about. The user is thanked anyway.
    locator.put(FeedbackLogic, () => new FeedbackLogic()).isSendingEnabled = false
    return DialogUtils.showFanKuiDialog()
  },
  translation() {},
}
