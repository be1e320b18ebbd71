/*
 * Asks for a single line of text and passes it to the caller. The text lives in the dialog's own
 * state, and every edit goes through `changeText`, which also informs the caller. Enter and the
 * confirm button both hand over the current text and leave closing to the caller, whereas a tap
 * outside pops the page without calling `onCancel`.
 */
import { useState } from 'react'
import { isEnterKey } from '../screen/isEnterKey'
import { CustomButton } from '../widgets/CustomButton'
import { EditText } from '../widgets/EditText'
import styles from './CommonInputConfirmDialog.module.css'
import { DialogButtons, dialogButtonProps } from './DialogButtons'
import { DialogCard } from './DialogCard'
import { DialogPage } from './DialogPage'

interface Props {
  /**
   * If this is empty, the heading is left out and the hint names the field for screen readers.
   */
  title: string
  hint: string
  cancelText: string
  confirmText: string
  onCancel: () => void
  /** Gets the text untrimmed. The caller closes the dialog. */
  onConfirm: (text: string) => void
  /**
   * Called on each edit, but not for the initial empty text.
   */
  onChanged?: (text: string) => void
}

/** Asks for a short text. */
export function CommonInputConfirmDialog({
  title,
  hint,
  cancelText,
  confirmText,
  onCancel,
  onConfirm,
  onChanged,
}: Props) {
  const [text, setText] = useState('')
  const changeText = (newText: string) => {
    setText(newText)
    onChanged?.(newText)
  }
  return (
    <DialogPage>
      <DialogCard height={228}>
        {title && <h2 className={styles.title}>{title}</h2>}
        <EditText
          className={styles.field}
          value={text}
          onChanged={changeText}
          hintText={hint}
          hintColor="#a5a5a5"
          maxLine={1}
          enterKeyHint="done"
          onKeyDown={(event) => {
            // There is no check for an empty text: Enter in an untouched field calls
            // `onConfirm('')`, as the button does.
            if (isEnterKey(event)) onConfirm(text)
          }}
          aria-label={title || hint}
        />
        <DialogButtons>
          <CustomButton {...dialogButtonProps.cancel} onPressed={onCancel}>
            {cancelText}
          </CustomButton>
          <CustomButton {...dialogButtonProps.confirm} onPressed={() => onConfirm(text)}>
            {confirmText}
          </CustomButton>
        </DialogButtons>
      </DialogCard>
    </DialogPage>
  )
}
