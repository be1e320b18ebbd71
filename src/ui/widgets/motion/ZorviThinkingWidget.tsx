import { observer } from 'mobx-react-lite'
import { S } from '../../../l10n/S'
import styles from './ZorviThinkingWidget.module.css'

interface Props {
  /** The assistant's name in the group, or the whole line. */
  text: string
  isCustomText?: boolean
}

/** One quiet line with a light passing through it, while an answer is prepared. */
export const ZorviThinkingWidget = observer(function ZorviThinkingWidget({ text, isCustomText }: Props) {
  return <p className={styles.line}>{isCustomText ? text : S.current.zorvinicknameIsThinking(text)}</p>
})
