/*
 * Lays out a title, a text and two buttons on a dialog page. It keeps no state: taps go straight
 * to the callbacks.
 */
import { CustomButton } from '../widgets/CustomButton'
import { DialogButtons, dialogButtonProps } from './DialogButtons'
import { DialogCard } from './DialogCard'
import { DialogPage } from './DialogPage'
import styles from './MessageDialog.module.css'

interface Props {
  /**
   * If empty, the heading is left out altogether.
   */
  title: string
  content: string
  /**
   * The left button has the look of a cancel button, the right one that of a confirm button,
   * whatever their texts say.
   */
  leftText: string
  rightText: string
  onLeft: () => void
  onRight: () => void
  /**
   * Handed to `DialogCard` as it is, so undefined if the caller sets none.
   */
  height?: number
  /**
   * Picks the style of the heading, so it has no effect with an empty title.
   */
  isTitleCenter?: boolean
}

/** Message with two buttons, which don't close the dialog: the caller does. */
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
    <DialogPage backdropBlur={2}>
      <DialogCard height={height}>
        {title && <h2 className={isTitleCenter ? styles.centered : styles.title}>{title}</h2>}
        <p className={styles.content}>{content}</p>
        <DialogButtons>
          <CustomButton {...dialogButtonProps.cancel} onPressed={onLeft}>
            {leftText}
          </CustomButton>
          <CustomButton {...dialogButtonProps.confirm} onPressed={onRight}>
            {rightText}
          </CustomButton>
        </DialogButtons>
      </DialogCard>
    </DialogPage>
  )
}
