import { type FormEvent, useState } from 'react'
import { ComAppBar } from '../../ui/widgets/ComAppBar'
import styles from './MockForm.module.css'

export interface MockFormField {
  name: string
  label: string
  isPassword?: boolean
  /** Returns an error message if the text is invalid. */
  validate: (text: string) => string | undefined
}

interface Props {
  title: string
  fields: readonly MockFormField[]
  onValidSubmit: (texts: Record<string, string>) => void
  secondaryButtonText: string
  onSecondaryClick: () => void
}

/** A form that isn't connected to the back end. Validates its fields only when it's submitted. */
export function MockForm({ title, fields, onValidSubmit, secondaryButtonText, onSecondaryClick }: Props) {
  const [errors, setErrors] = useState<Record<string, string | undefined>>({})

  const submit = (event: FormEvent<HTMLFormElement>) => {
    event.preventDefault()
    const texts = Object.fromEntries(new FormData(event.currentTarget)) as Record<string, string>
    const newErrors = Object.fromEntries(fields.map(({ name, validate }) => [name, validate(texts[name]!)]))
    setErrors(newErrors)
    if (Object.values(newErrors).every((error) => !error)) onValidSubmit(texts)
  }
  return (
    <div className={styles.page}>
      <ComAppBar title={title} />
      <form className={styles.form} noValidate onSubmit={submit}>
        {fields.map(({ name, label, isPassword }) => (
          <label key={name}>
            {label}
            <input name={name} type={isPassword ? 'password' : 'text'} aria-invalid={Boolean(errors[name])} />
            <span role="alert">{errors[name]}</span>
          </label>
        ))}
        <button type="submit" className={styles.submit}>
          {title}
        </button>
        <button type="button" className={styles.other} onClick={onSecondaryClick}>
          {secondaryButtonText}
        </button>
      </form>
    </div>
  )
}
