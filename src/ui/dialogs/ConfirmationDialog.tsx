import { typeUnits } from '../look/units'
import { CustomButton } from '../widgets/CustomButton'
import { Spinner } from '../widgets/Spinner'
import styles from './ConfirmationDialog.module.css'
import { DialogButtons, dialogButton } from './DialogButtons'
import { DialogPage } from './DialogPage'
import { MessageCard } from './MessageCard'

interface Props {
  title: string
  content?: string
  /** One line, as the name of a group or a person. */
  subText?: string
  note?: string
  height?: number
  cancelText: string
  confirmText: string
  onCancel: () => void
  onConfirm: () => void
  titleSize?: number
  subTextSize?: number
  /** Neither button answers meanwhile. */
  isLoading?: boolean
  loadingText?: string
  closesOnOutsideTap?: boolean
}

/** Asks before something is done. The buttons only call back: the opener closes the dialog. */
export function ConfirmationDialog({
  title,
  content,
  subText,
  note,
  height,
  cancelText,
  confirmText,
  onCancel,
  onConfirm,
  titleSize = 20,
  subTextSize = 14,
  isLoading = false,
  loadingText,
  closesOnOutsideTap = true,
}: Props) {
  return (
    <DialogPage onOutsideTap={closesOnOutsideTap ? undefined : () => {}}>
      <MessageCard height={height}>
        <div className={styles.texts}>
          {title && <h2 style={{ fontSize: typeUnits(titleSize) }}>{title}</h2>}
          {content && <p className={styles.content}>{content}</p>}
          {subText && (
            <p className={styles.subText} style={{ fontSize: typeUnits(subTextSize) }}>
              {subText}
            </p>
          )}
          {note && <p className={styles.note}>{note}</p>}
        </div>
        <DialogButtons>
          <CustomButton {...dialogButton.cancel} onPressed={isLoading ? undefined : onCancel}>
            {cancelText}
          </CustomButton>
          <CustomButton {...dialogButton.confirm} onPressed={isLoading ? undefined : onConfirm}>
            {(isLoading && loadingText) || confirmText}
            {isLoading && <Spinner size={16} />}
          </CustomButton>
        </DialogButtons>
      </MessageCard>
    </DialogPage>
  )
}
