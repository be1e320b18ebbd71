import styles from './StartAnew.module.css'

interface Props {
  text: string
  buttonText: string
}

/** Stands where a part of the app should be that could not be fetched. A new start fetches it. */
export function StartAnew({ text, buttonText }: Props) {
  return (
    <div className={styles.page}>
      {/* Drawn here: a picture might not arrive either */}
      <svg viewBox="0 0 64 64" aria-hidden>
        <path d="M8 25a35 35 0 0 1 11-7M56 25a35 35 0 0 0-27-10M17 35a22 22 0 0 1 13-7M47 35a22 22 0 0 0-6-4M26 44a9 9 0 0 1 12 0M32 52v.1M12 8l42 48" />
      </svg>
      <p>{text}</p>
      <button type="button" onClick={() => location.reload()}>
        {buttonText}
      </button>
    </div>
  )
}
