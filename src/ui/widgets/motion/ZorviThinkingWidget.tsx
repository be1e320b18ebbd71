import { observer } from 'mobx-react-lite'
import { S } from '../../../l10n/S'
import styles from './ZorviThinkingWidget.module.css'

interface Props {
  /** The assistant's name in the group, or the whole text if `isCustomText`. */
  text: string
  isCustomText?: boolean
}

/** Shimmering text while the assistant prepares an answer. */
export const ZorviThinkingWidget = observer(function ZorviThinkingWidget({ text, isCustomText }: Props) {
  return <p className={styles.line}>{isCustomText ? text : S.current.zorvinicknameIsThinking(text)}</p>
})
