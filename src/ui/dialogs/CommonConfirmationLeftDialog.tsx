/*
 * Lays out a title, a text and a note on a glass card, above a cancel and a confirm button. The
 * dialog keeps no state and stays open until the caller closes it.
 */
import { CustomButton } from '../widgets/CustomButton'
import styles from './CommonConfirmationLeftDialog.module.css'
import { CommonDialogBgView } from './CommonDialogBgView'
import { DialogButtons, dialogButtonProps } from './DialogButtons'
import { DialogPage } from './DialogPage'

/**
 * All texts are rendered without a check, so an empty `note` still leaves an empty paragraph.
 */
interface Props {
  title: string
  content: string
  note: string
  cancelText: string
  confirmText: string
  onCancel: () => void
  onConfirm: () => void
}

/** Confirmation dialog with a longer text. A tap outside doesn't close it, and its buttons leave that to the caller. */
export function CommonConfirmationLeftDialog({
  title,
  content,
  note,
  cancelText,
  confirmText,
  onCancel,
  onConfirm,
}: Props) {
  // The empty handler is needed: without it, `DialogPage` would fall back to its default and pop
  // the page on a tap outside.
  return (
    <DialogPage backdropBlur={2} onOutsideTap={() => {}}>
      <CommonDialogBgView>
        <h2 className={styles.title}>{title}</h2>
        <p className={styles.content}>{content}</p>
        <p className={`${styles.content} ${styles.note}`}>{note}</p>
        <DialogButtons>
          <CustomButton {...dialogButtonProps.cancel} onPressed={onCancel}>
            {cancelText}
          </CustomButton>
          <CustomButton {...dialogButtonProps.confirm} onPressed={onConfirm}>
            {confirmText}
          </CustomButton>
        </DialogButtons>
      </CommonDialogBgView>
    </DialogPage>
  )
}
