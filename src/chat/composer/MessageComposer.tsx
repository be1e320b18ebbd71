/*
 * Keeps the text being written and hands it to the conversation's controller on submit, by the
 * button or the Enter key.
 */
import { type FormEvent, useState } from 'react'
import { S } from '../../l10n/S'
import { PictureIcon } from '../../ui/widgets/PictureIcon'
import { useConversation } from '../screen/Conversation'
import styles from './MessageComposer.module.css'

/** Where the user writes. */
export function MessageComposer() {
  const { controller, zorvi } = useConversation()
  const [text, setText] = useState('')
  const send = (event: FormEvent) => {
    // Without this the browser would submit the form itself and load the page anew.
    event.preventDefault()
    // The field is emptied without waiting for the sending. `text` still holds this render's
    // value, so the next call gets what was written.
    setText('')
    void controller.sending.sendMessage({ text }, zorvi)
  }
  return (
    <form className={styles.composer} onSubmit={send}>
      <input value={text} placeholder={S.current.message} onChange={(event) => setText(event.target.value)} />
      <button type="submit" aria-label={S.current.send}>
        <PictureIcon name="send_message" size={32} />
      </button>
    </form>
  )
}
