import { S } from '../../l10n/S'
import { SvgIcon } from '../../ui/widgets/SvgIcon'
import styles from './InvitationInput.module.css'

interface Props {
  text: string
  /** Stands there until there is a text. */
  placeholder: string
  /** Spaced out, to be read to somebody. */
  isCode?: boolean
  onTap: () => void
}

/** Looks like a field, but its text can only be copied. */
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
