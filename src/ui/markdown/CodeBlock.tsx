import { observer } from 'mobx-react-lite'
import { showCopiedSuccessToast } from '../../core/feedback/toastUtil'
import { S } from '../../l10n/S'
import { clipboard } from '../../platform/clipboard/clipboard'
import { SvgIcon } from '../widgets/SvgIcon'
import { TapHigh } from '../widgets/TapHigh'
import styles from './Markdown.module.css'

export const CodeBlock = observer(function CodeBlock({ code, language }: { code: string; language: string }) {
  const copy = async () => {
    if (await clipboard.write(code)) showCopiedSuccessToast(S.current.copied)
  }
  return (
    <figure className={styles.code} dir="ltr">
      <figcaption>
        {language}
        <TapHigh className={styles.copy} onTap={() => void copy()}>
          <SvgIcon name="icon_copy" size={14} />
          {S.current.copy}
        </TapHigh>
      </figcaption>
      <pre>
        {code
          .replace(/\n$/, '')
          .split('\n')
          .map((line, index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: lines have nothing but their order
            <span key={index}>{`${line}\n`}</span>
          ))}
      </pre>
    </figure>
  )
})
