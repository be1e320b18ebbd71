import type { FormEvent, KeyboardEvent, ReactNode } from 'react'
import { isEnterKey } from '../../ui/screen/isEnterKey'
import styles from './AccountForm.module.css'

interface Props {
  onSubmit: () => void
  children: ReactNode
}

/** A form in which Enter moves to the next field, and submits only from the last one. */
export function AccountForm({ onSubmit, children }: Props) {
  const submit = (event: FormEvent) => {
    event.preventDefault()
    onSubmit()
  }
  return (
    <form className={styles.form} noValidate onSubmit={submit} onKeyDown={focusNextField}>
      {children}
    </form>
  )
}

function focusNextField(event: KeyboardEvent<HTMLFormElement>) {
  const { target, currentTarget } = event
  if (!isEnterKey(event) || !(target instanceof HTMLInputElement)) return
  const fields = [...currentTarget.querySelectorAll<HTMLInputElement>('input:not([hidden])')]
  const next = fields[fields.indexOf(target) + 1]
  if (!next) return
  event.preventDefault()
  next.focus()
}
