import { CustomButton } from '../widgets/CustomButton'
import { DialogButtons, dialogButton } from './DialogButtons'
import { DialogPage } from './DialogPage'
import { MessageCard } from './MessageCard'
import styles from './MessageDialog.module.css'

interface Props {
  title: string
  content: string
  leftText: string
  rightText: string
  onLeft: () => void
  onRight: () => void
  height?: number
  isTitleCenter?: boolean
}

/** A message with two ways to go on. The buttons only call back: the opener closes the dialog. */
export function MessageDialog({
  title,
  content,
  leftText,
  rightText,
  onLeft,
  onRight,
  height,
  isTitleCenter = false,
}: Props) {
  return (
    <DialogPage blur={2}>
      <MessageCard height={height}>
        {title && <h2 className={isTitleCenter ? styles.centered : styles.title}>{title}</h2>}
        <p className={styles.content}>{content}</p>
        <DialogButtons>
          <CustomButton {...dialogButton.cancel} onPressed={onLeft}>
            {leftText}
          </CustomButton>
          <CustomButton {...dialogButton.confirm} onPressed={onRight}>
            {rightText}
          </CustomButton>
        </DialogButtons>
      </MessageCard>
    </DialogPage>
  )
}
