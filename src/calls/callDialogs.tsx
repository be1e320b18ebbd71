import { navigator } from '../core/navigator/Navigator'
import { page } from '../core/navigator/page'
import { S } from '../l10n/S'
import { MessageDialog } from '../ui/dialogs/MessageDialog'

const closeWith = (result: boolean) => () => navigator.pop(result)

/** Resolves to true if the user ends the current call to answer another one. */
export const switchCallDialog = page<object, boolean>(
  '/HangUpDialog',
  () => () => (
    <MessageDialog
      title=""
      content={S.current.ifYouAnswerTheIncomingCallYourcurrentCallWillBeEnded}
      leftText={S.current.cancel}
      rightText={S.current.answerCall}
      onLeft={closeWith(false)}
      onRight={closeWith(true)}
      height={220}
    />
  ),
  { kind: 'dialog' },
)

/** Shown when there will be no subtitles. Resolves to true to try again, or to false to leave the call. */
export const transcriptionFailedDialog = page<object, boolean>(
  '/TranscriptionFailedDialog',
  () => () => (
    <MessageDialog
      title="云转录启动失败"
      content="云转录服务启动失败，已重试5次。您可以手动重新尝试"
      leftText={S.current.leave}
      rightText={S.current.retry}
      onLeft={closeWith(false)}
      onRight={closeWith(true)}
    />
  ),
  { kind: 'dialog' },
)
