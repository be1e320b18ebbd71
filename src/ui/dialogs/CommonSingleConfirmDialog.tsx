/*
 * Shows an optional title and text above a single button that calls `onConfirm`.
 */
import { CustomButton } from '../widgets/CustomButton'
import styles from './CommonSingleConfirmDialog.module.css'
import { dialogButtonProps } from './DialogButtons'
import { DialogCard } from './DialogCard'
import { DialogPage } from './DialogPage'

interface Props {
  title: string
  content: string
  buttonText: string
  /**
   * Has to close the dialog itself. A tap outside pops the page without calling this, so don't
   * rely on it to learn that the dialog is gone.
   */
  onConfirm: () => void
}

/** Message with a single button. */
export function CommonSingleConfirmDialog({ title, content, buttonText, onConfirm }: Props) {
  // An empty title or content is left out, together with its element.
  return (
    <DialogPage>
      <DialogCard height={220}>
        {title && <h2 className={styles.title}>{title}</h2>}
        {content && <p className={styles.content}>{content}</p>}
        <CustomButton {...dialogButtonProps.confirm} className={styles.button} onPressed={onConfirm}>
          {buttonText}
        </CustomButton>
      </DialogCard>
    </DialogPage>
  )
}
