import { observer } from 'mobx-react-lite'
import { S } from '../../l10n/S'
import { TextField } from './TextField'

interface Props {
  value: string
  onChanged: (text: string) => void
  hasError: boolean
  enterKeyHint?: 'next' | 'send'
}

/** Doesn't use `type="email"`, because browsers strip spaces there, and the validation has to see them. */
export const EmailField = observer(function EmailField({ hasError, ...field }: Props) {
  return (
    <TextField
      icon="icon_mail"
      label={S.current.email}
      placeholder={S.current.emaildomaincom}
      error={hasError && S.current.emailFormatIncorrect}
      name="email"
      inputMode="email"
      autoComplete="username"
      {...field}
    />
  )
})
