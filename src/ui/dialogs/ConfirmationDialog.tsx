/*
 * Asks the user to confirm or cancel, with up to four texts of which the empty ones are left out.
 * The dialog has no state of its own: the caller sets `isLoading` while it works on the confirmed
 * action, and closes the dialog afterwards.
 */
import { scaledFontSize } from '../look/scaledLength'
import { CustomButton } from '../widgets/CustomButton'
import { Spinner } from '../widgets/Spinner'
import styles from './ConfirmationDialog.module.css'
import { DialogButtons, dialogButtonProps } from './DialogButtons'
import { DialogCard } from './DialogCard'
import { DialogPage } from './DialogPage'

interface Props {
  title: string
  content?: string
  /** One line, such as the name of a group or member. */
  subText?: string
  note?: string
  /**
   * A minimum, so the card can still grow with its texts.
   */
  height?: number
  cancelText: string
  confirmText: string
  onCancel: () => void
  onConfirm: () => void
  /**
   * Passed through `scaledFontSize`, like `subTextSize`, so it isn't the final CSS size.
   */
  titleSize?: number
  subTextSize?: number
  /** Disables both buttons. */
  isLoading?: boolean
  /**
   * Replaces `confirmText` while loading. If it's missing or empty, `confirmText` stays next to
   * the spinner.
   */
  loadingText?: string
  /**
   * A tap outside pops the page without calling `onCancel`. This also works while loading, because
   * `isLoading` only affects the buttons.
   */
  closesOnOutsideTap?: boolean
}

/** Confirmation dialog. Its buttons don't close it: the caller does. */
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
  // Passing `undefined` selects the default handler of `DialogPage`, which pops the page. The
  // empty function turns that off.
  return (
    <DialogPage onOutsideTap={closesOnOutsideTap ? undefined : () => {}}>
      <DialogCard height={height}>
        <div className={styles.texts}>
          {title && <h2 style={{ fontSize: scaledFontSize(titleSize) }}>{title}</h2>}
          {content && <p className={styles.content}>{content}</p>}
          {subText && (
            <p className={styles.subText} style={{ fontSize: scaledFontSize(subTextSize) }}>
              {subText}
            </p>
          )}
          {note && <p className={styles.note}>{note}</p>}
        </div>
        <DialogButtons>
          <CustomButton {...dialogButtonProps.cancel} onPressed={isLoading ? undefined : onCancel}>
            {cancelText}
          </CustomButton>
          <CustomButton {...dialogButtonProps.confirm} onPressed={isLoading ? undefined : onConfirm}>
            {(isLoading && loadingText) || confirmText}
            {isLoading && <Spinner size={16} />}
          </CustomButton>
        </DialogButtons>
      </DialogCard>
    </DialogPage>
  )
}
