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

/** A message may be taken back for ten minutes, the eleventh not included; and for as long as it waits to go out. */
export function canRecall(
  { sendStatus, writtenAt }: GroupChatMessageModel,
  now = serverClock.now(),
): boolean {
  const isWaiting = sendStatus !== undefined && sendStatus !== 'success'
  return isWaiting || (writtenAt !== undefined && now - writtenAt < 11 * 60_000)
}

/** The names of things are no text, but that of a template is what people ask the assistant for. */
function hasCopyableText({ body, content, isGenerateTemp }: GroupChatMessageModel): boolean {
  if (body.kind === 'files') return content !== ''
  if (body.kind === 'template') return !isGenerateTemp
  return ['text', 'voice', 'scene', 'search', 'tasks'].includes(body.kind)
}

/** What can be done with a message, in the order in which it is offered. */
export function getAvailableActions(
  message: GroupChatMessageModel,
  { isGameRoom, userId }: Pick<Conversation, 'isGameRoom' | 'userId'>,
): MessageItemVerticalType[] {
  if (isGameRoom) return ['copy']
  const isRecallable = message.getRoleEnum(userId) === 'me' && canRecall(message)
  const always = [...(isRecallable ? (['recall'] as const) : []), 'report' as const]
  // The invitation into a game is for this group alone, and can be neither quoted nor handed on.
  if (message.body.kind === 'game') return always
  return [...(hasCopyableText(message) ? (['copy'] as const) : []), 'quote', 'forward', ...always]
}

/** Lifts the bubble, with all that can be done with its message. Nothing moves beneath until it is let go. */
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
  if (!bubble.isConnected) return eventBus.fire('hideCustomOverlay')
  const endFollowing = eventBus.on(MessageRecalled, ({ messages }) => {
    if (messages.some(({ id }) => id === message.imMessageId)) MessageLongTapVerticalTools.hideCustomOverlay()
  })
  await MessageLongTapVerticalTools.showCustomOverlay(bubble, {
    isMe: message.getRoleEnum(userId) === 'me',
    items: getAvailableActions(message, conversation),
    currentSelectEmoIndex,
    onDismiss: () => eventBus.fire('hideCustomOverlay'),
    onItemTap: (action) => void actions[action](message, conversation),
    // A story has no room for faces, nor has the card that invites to it.
    onEmoSelect:
      isGameRoom || message.body.kind === 'game'
        ? undefined
        : (face) => void MessageLikeController.instance.messageVote(message, imGroupId, face),
  })
  endFollowing()
}

type Action = (message: GroupChatMessageModel, conversation: Conversation) => void | Promise<void>

/** Only answers have marks. */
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
    // Nobody could say which message an answer to it is about: the person is thanked, and nothing is sent.
    locator.put(FeedbackLogic, () => new FeedbackLogic()).isSendingEnabled = false
    return DialogUtils.showFanKuiDialog()
  },
  translation() {},
}
