/*
 * Lays out the composer of the current conversation and passes taps on to its controllers, which
 * hold all the state. As an observer, it renders again when the menu, the dictation or the ability
 * to send changes. The attachment menu and the dictation view are mounted only while they are
 * needed. Attachments come from the conversation's upload list rather than from the composer, and
 * have a small observer of their own.
 */
import { observer } from 'mobx-react-lite'
import { lazy, type MouseEvent, Suspense, useEffect } from 'react'
import { navigator } from '../../core/navigator/Navigator'
import { S } from '../../l10n/S'
import { SvgIcon } from '../../ui/widgets/SvgIcon'
import { useConversation } from '../Conversation'
import { FileDisplayWidget } from './FileDisplayWidget'
import { MentionFieldView } from './field/MentionFieldView'
import styles from './MessageComposer.module.css'
import { MessageInputChooseWidget } from './MessageInputChooseWidget'
import { MessageInputQuoteWidget } from './MessageInputQuoteWidget'
import { MessageInputSendWidget } from './MessageInputSendWidget'

/**
 * Loaded separately from the composer. The controller imports the same module before it sets
 * `dictation`, so the view is normally there by the time it is rendered.
 */
const DictationView = lazy(() => import('./voice/DictationView'))

/** The text field, with buttons for attachments, mentions and sending. */
export const MessageComposer = observer(function MessageComposer() {
  const { composer, group } = useConversation()
  const { dictation, hasChooserValue } = composer
  // Handles "back" only while the menu is open, that is, while hasChooserValue is false. The
  // effect returns the result of pushBackHandler, so React calls that as the cleanup once the menu
  // closes or the composer unmounts.
  useEffect(
    () => (hasChooserValue ? undefined : navigator.pushBackHandler(() => composer.closeAttachmentMenu())),
    [composer, hasChooserValue],
  )
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: only keeps the focus where it is
    <div
      className={`${styles.composer} ${dictation?.isListening ? styles.listening : ''}`}
      onMouseDown={keepKeyboard}
      data-docked
    >
      <div className={styles.row}>
        <button
          type="button"
          className={`${styles.tool} ${hasChooserValue ? '' : styles.open}`}
          aria-label={S.current.add}
          aria-expanded={!hasChooserValue}
          onClick={() => composer.toggleAttachmentMenu()}
        >
          <SvgIcon name="ic_message_input_add_file" size={32} />
        </button>
        <button
          type="button"
          className={styles.tool}
          aria-label="@Zorvi"
          onClick={() => composer.mentionAssistant()}
        >
          <SvgIcon name="fast_at" size={32} />
        </button>
        <div className={styles.input}>
          <MessageInputQuoteWidget />
          <Attachments />
          <div className={styles.text}>
            <MentionFieldView
              field={composer.field}
              onFocus={() => composer.closeAttachmentMenu()}
              onSend={() => {
                const hasContent = composer.hasText || composer.hasFiles
                // The send key does nothing while a photo is still uploading or has failed, and
                // neither does it for blank text without files. send() checks the same again,
                // because it has other callers.
                if (hasContent && !composer.hasUnfinishedUpload) void composer.send()
              }}
            />
            <MessageInputSendWidget
              hasContent={composer.hasText || composer.hasFiles}
              uploadsDone={!composer.hasUnfinishedUpload}
              onTap={() => void composer.send()}
            />
          </div>
        </div>
      </div>
      {!hasChooserValue && (
        <MessageInputChooseWidget
          groupType={group.isZorviGroup ? 'zovriGroup' : 'ordinaryGroup'}
          onChoose={(type) => void composer.handleAttachmentOption(type)}
        />
      )}
      {dictation?.isListening && (
        <Suspense>
          <DictationView dictation={dictation} />
        </Suspense>
      )}
    </div>
  )
})

/**
 * Reads the upload list in its own observer, because FileDisplayWidget isn't one and gets a plain
 * copy of the array.
 */
const Attachments = observer(function Attachments() {
  const { uploads } = useConversation().controller
  return (
    <FileDisplayWidget
      files={[...uploads.files]}
      isReadingFiles={uploads.isReadingFiles}
      onRemove={(path) => uploads.remove(path)}
      onRetry={(path) => uploads.retryUploadFile(path)}
    />
  )
})

/** Prevents taps next to the text field from taking its focus, which would close the keyboard. */
function keepKeyboard(event: MouseEvent): void {
  // Cancelling mousedown only stops the focus from moving; the click still reaches the buttons.
  // The text area is left out, as it needs the default behaviour to take the focus and place the
  // caret.
  if (!(event.target instanceof HTMLTextAreaElement)) event.preventDefault()
}
