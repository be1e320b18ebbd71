import styles from './ReloadPrompt.module.css'

interface Props {
  text: string
  buttonText: string
  onTap?: () => void
}

/** Stands where a part of the app should be that could not be fetched. A new start fetches it. */
export function ReloadPrompt({ text, buttonText, onTap = () => location.reload() }: Props) {
  return (
    <div className={styles.page}>
      {/* Drawn here: a picture might not arrive either */}
      <svg viewBox="0 0 64 64" aria-hidden>
        <path d="M8 25a35 35 0 0 1 48 0M17 35a22 22 0 0 1 30 0M26 44a9 9 0 0 1 12 0M32 52v.1" />
        <path className={styles.gap} d="m12 10 42 46" />
        <path d="m12 10 42 46" />
      </svg>
      <p>{text}</p>
      <button type="button" onClick={onTap}>
        {buttonText}
      </button>
    </div>
  )
}
