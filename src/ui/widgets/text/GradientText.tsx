import styles from './GradientText.module.css'

interface Props {
  text: string
  /** CSS gradient, stretched to the text's width. */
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
