import styles from './ReloadPrompt.module.css'

interface Props {
  text: string
  /** Without a text, there's no button. */
  buttonText?: string
  onTap?: () => void
}

/** Error page for code that couldn't be fetched. The button reloads the app by default. */
export function ReloadPrompt({ text, buttonText, onTap = () => location.reload() }: Props) {
  return (
    <div className={styles.page}>
      {/* Inline, because an image file might not load either */}
      <svg viewBox="0 0 64 64" aria-hidden>
        <path d="M8 25a35 35 0 0 1 48 0M17 35a22 22 0 0 1 30 0M26 44a9 9 0 0 1 12 0M32 52v.1" />
        <path className={styles.gap} d="m12 10 42 46" />
        <path d="m12 10 42 46" />
      </svg>
      <p>{text}</p>
      {buttonText !== undefined && (
        <button type="button" onClick={onTap}>
          {buttonText}
        </button>
      )}
    </div>
  )
}
