import styles from './Switch.module.css'

interface Props {
  isOn: boolean
  onToggle: () => void
  /** What it switches, for those who can't see it. */
  label: string
}

export const Switch = ({ isOn, onToggle, label }: Props) => (
  <button
    type="button"
    role="switch"
    aria-checked={isOn}
    aria-label={label}
    className={styles.switch}
    onClick={onToggle}
  />
)
