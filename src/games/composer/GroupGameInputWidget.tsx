import { observer } from 'mobx-react-lite'
import type { MouseEvent, PointerEvent } from 'react'
import { FileDisplayWidget } from '../../conversation/composer/FileDisplayWidget'
import { MentionFieldView } from '../../conversation/composer/field/MentionFieldView'
import { MessageInputSendWidget } from '../../conversation/composer/MessageInputSendWidget'
import { S } from '../../l10n/S'
import { SvgIcon } from '../../ui/widgets/SvgIcon'
import type { GroupGameInputController } from './GroupGameInputController'
import styles from './GroupGameInputWidget.module.css'
import type { PushToTalk } from './PushToTalk'

/** The composer of a game, with a text field or a push-to-talk button. */
export const GroupGameInputWidget = observer(function GroupGameInputWidget({
  composer,
}: {
  composer: GroupGameInputController
}) {
  const { mode, chat, hasText, hasFiles, hasUnfinishedUpload } = composer
  const isTyping = mode === 'audio'
  return (
    // biome-ignore lint/a11y: only keeps the focus in the field, and taps from reaching the game
    <div
      className={styles.bar}
      data-docked
      onMouseDown={preventBlur}
      onClick={(event) => event.stopPropagation()}
    >
      <div className={styles.box}>
        <FileDisplayWidget
          files={[...chat.uploads.files]}
          onRemove={(path) => chat.uploads.remove(path)}
          onRetry={(path) => chat.uploads.retryUploadFile(path)}
        />
        <div className={styles.row}>
          <div key={mode} className={styles.input}>
            {isTyping ? (
              <MentionFieldView
                field={composer.field}
                onFocus={() => composer.closeAttachmentMenu()}
                onSend={() => void composer.send()}
              />
            ) : (
              <GroupGameAudioWidget pushToTalk={composer.pushToTalk} />
            )}
          </div>
          <button
            type="button"
            className={styles.mode}
            aria-label={isTyping ? S.current.holdToTalk : S.current.typeFreely}
            onClick={() => composer.switchMode()}
          >
            <SvgIcon
              key={mode}
              name={isTyping ? 'message_input_new_voice' : 'message_input_new_keyboard'}
              size={isTyping ? 32 : 24}
            />
          </button>
          {(hasText || hasFiles) && (
            <MessageInputSendWidget
              hasContent
              uploadsDone={!hasUnfinishedUpload}
              onTap={() => void composer.send()}
            />
          )}
        </div>
      </div>
    </div>
  )
})

/** Push-to-talk button. Captures the pointer, so that the finger can move to the buttons of the overlay. */
function GroupGameAudioWidget({ pushToTalk }: { pushToTalk: PushToTalk }) {
  const handlePointerDown = (event: PointerEvent<HTMLButtonElement>) => {
    if (!event.isPrimary) return
    event.currentTarget.setPointerCapture(event.pointerId)
    pushToTalk.startTalking()
  }
  return (
    <button
      type="button"
      className={styles.talk}
      onPointerDown={handlePointerDown}
      onPointerMove={({ clientX, clientY }) => pushToTalk.updateTarget({ x: clientX, y: clientY })}
      onPointerUp={() => pushToTalk.stopTalking()}
      // The phone interrupts the touch when it rings, for example. Don't send half a sentence then.
      onPointerCancel={() => pushToTalk.stopTalking('edit')}
      onContextMenu={(event) => event.preventDefault()}
    >
      {S.current.holdToTalk}
    </button>
  )
}

/** Prevents taps next to the text field from taking its focus, which would close the keyboard. */
function preventBlur(event: MouseEvent): void {
  if (!(event.target instanceof HTMLTextAreaElement)) event.preventDefault()
}
