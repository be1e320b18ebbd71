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

/** Where a player writes, or holds a strip to talk. */
export const GroupGameInputWidget = observer(function GroupGameInputWidget({
  composer,
}: {
  composer: GroupGameInputController
}) {
  const { mode, chat, hasText, hasFiles, hasUnfinishedUpload } = composer
  const isWriting = mode === 'audio'
  return (
    // biome-ignore lint/a11y: only keeps the focus where it is, and the tap from the room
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
            {isWriting ? (
              <MentionFieldView
                field={composer.field}
                onFocus={() => composer.closeAttachmentMenu()}
                onSend={() => void composer.send()}
              />
            ) : (
              <GroupGameAudioWidget talk={composer.pushToTalk} />
            )}
          </div>
          <button
            type="button"
            className={styles.mode}
            aria-label={isWriting ? S.current.holdToTalk : S.current.typeFreely}
            onClick={() => composer.switchMode()}
          >
            <SvgIcon
              key={mode}
              name={isWriting ? 'message_input_new_voice' : 'message_input_new_keyboard'}
              size={isWriting ? 32 : 24}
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

/** The finger may go anywhere from here: the strip hears of it until it is lifted. */
function GroupGameAudioWidget({ talk: pushToTalk }: { talk: PushToTalk }) {
  const press = (event: PointerEvent<HTMLButtonElement>) => {
    if (!event.isPrimary) return
    event.currentTarget.setPointerCapture(event.pointerId)
    pushToTalk.startTalking()
  }
  return (
    <button
      type="button"
      className={styles.talk}
      onPointerDown={press}
      onPointerMove={({ clientX, clientY }) => pushToTalk.updateTarget({ x: clientX, y: clientY })}
      onPointerUp={() => pushToTalk.stopTalking()}
      onPointerCancel={() => pushToTalk.stopTalking()}
      onContextMenu={(event) => event.preventDefault()}
    >
      {S.current.holdToTalk}
    </button>
  )
}

/** A tap beside the text would take the focus from it, and the keyboard would go. */
function preventBlur(event: MouseEvent): void {
  if (!(event.target instanceof HTMLTextAreaElement)) event.preventDefault()
}
