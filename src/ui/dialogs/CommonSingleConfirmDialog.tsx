import { CustomButton } from '../widgets/CustomButton'
import styles from './CommonSingleConfirmDialog.module.css'
import { dialogButton } from './DialogButtons'
import { DialogPage } from './DialogPage'
import { MessageCard } from './MessageCard'

interface Props {
  title: string
  content: string
  buttonText: string
  onConfirm: () => void
}

/** A notice to acknowledge. */
export function CommonSingleConfirmDialog({ title, content, buttonText, onConfirm }: Props) {
  return (
    <DialogPage>
      <MessageCard height={220}>
        {title && <h2 className={styles.title}>{title}</h2>}
        {content && <p className={styles.content}>{content}</p>}
        <CustomButton {...dialogButton.confirm} className={styles.button} onPressed={onConfirm}>
          {buttonText}
        </CustomButton>
      </MessageCard>
    </DialogPage>
  )
}
