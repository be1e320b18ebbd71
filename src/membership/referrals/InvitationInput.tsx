import { S } from '../../l10n/S'
import { SvgIcon } from '../../ui/widgets/SvgIcon'
import styles from './InvitationInput.module.css'

interface Props {
  text: string
  /** Shown while `text` is empty. */
  placeholder: string
  /** Adds letter spacing, so that the code is easy to read aloud. */
  isCode?: boolean
  onTap: () => void
}

/** A button that looks like a text field. A tap copies the text. */
export function InvitationInput({ text, placeholder, isCode = false, onTap }: Props) {
  return (
    <button type="button" className={styles.input} disabled={!text} onClick={onTap}>
      <span className={[styles.text, !text && styles.hint, text && isCode && styles.code].join(' ')}>
        {text || placeholder}
      </span>
      <SvgIcon name="icon_copy" size={20} />
      <span className={styles.action}>{S.current.copy}</span>
    </button>
  )
}
