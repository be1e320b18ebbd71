import { observer } from 'mobx-react-lite'
import { S } from '../../l10n/S'
import { SvgIcon } from '../../ui/widgets/SvgIcon'
import styles from './CustomPasswordField.module.css'
import { TextField } from './TextField'

interface Props {
  value: string
  onChanged: (text: string) => void
  isMasked: boolean
  onToggleVisibility: () => void
  hintText: string
  /** Tells password managers whether to fill in a saved password or suggest a new one. */
  autoComplete: 'current-password' | 'new-password'
  isWeak?: boolean
  enterKeyHint?: 'next' | 'go'
}

export const CustomPasswordField = observer(function CustomPasswordField({
  isMasked,
  onToggleVisibility,
  hintText,
  isWeak = false,
  ...field
}: Props) {
  const visibilityButton = (
    <button
      type="button"
      className={styles.eye}
      aria-label={S.current.view}
      aria-pressed={!isMasked}
      // Keeps the focus in the field, so that the on-screen keyboard stays open.
      onPointerDown={(event) => event.preventDefault()}
      onClick={onToggleVisibility}
    >
      <SvgIcon name={isMasked ? 'icon_eye_close' : 'icon_eye_open'} size={22} />
    </button>
  )
  // Without these rules, iPhones suggest passwords that are too long. React's types don't know the attribute.
  const rules = field.autoComplete === 'new-password' && { passwordrules: 'minlength: 6; maxlength: 16' }
  return (
    <TextField
      icon="icon_password"
      label={hintText}
      placeholder={hintText}
      error={isWeak && S.current.passwordMustBeAtLeastCharactersLong}
      name="password"
      type={isMasked ? 'password' : 'text'}
      trailing={visibilityButton}
      {...rules}
      {...field}
    />
  )
})
