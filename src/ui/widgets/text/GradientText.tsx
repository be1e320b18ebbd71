import styles from './GradientText.module.css'

interface Props {
  text: string
  /** As CSS writes it; it spans exactly the text. */
  gradient: string
  className?: string
}

export function GradientText({ text, gradient, className = '' }: Props) {
  return (
    <span className={`${styles.text} ${className}`} style={{ backgroundImage: gradient }}>
      {text}
    </span>
  )
}
