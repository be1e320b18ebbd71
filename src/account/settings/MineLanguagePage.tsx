import { observer } from 'mobx-react-lite'
import { useState } from 'react'
import { showFailToast } from '../../core/feedback/toastUtil'
import { navigator } from '../../core/navigator/Navigator'
import { type Language, languages } from '../../l10n/languages'
import { S } from '../../l10n/S'
import { ComAppBar } from '../../ui/widgets/ComAppBar'
import { SvgIcon } from '../../ui/widgets/SvgIcon'
import { mineLanguagePage } from '../pages'
import styles from './MineLanguagePage.module.css'
import { switchLanguage } from './switchLanguage'

const languageCodes = Object.keys(languages) as Language[]

/** The twelve languages, each under its own name. A choice holds from "Done" on. */
export const MineLanguagePage = observer(function MineLanguagePage() {
  const [initial] = useState(S.language)
  const [chosen, choose] = useState<Language>()
  const selected = chosen ?? initial

  const finish = async () => {
    if (!chosen) return
    try {
      await switchLanguage(chosen)
    } catch {
      return showFailToast(S.current.networkConnectionLost)
    }
    if (navigator.top?.name === mineLanguagePage.name) navigator.pop(languages[chosen])
  }
  const done = (
    <button type="button" className={styles.done} aria-disabled={selected === initial} onClick={finish}>
      {S.current.done}
    </button>
  )
  return (
    <div className={styles.page}>
      <ComAppBar title={S.current.interfaceLanguage} actions={done} />
      <div className={styles.list} role="radiogroup" aria-label={S.current.interfaceLanguage}>
        {languageCodes.map((code) => (
          <button
            key={code}
            type="button"
            role="radio"
            aria-checked={code === selected}
            lang={code}
            onClick={() => choose(code)}
          >
            {languages[code]}
            {code === selected && <SvgIcon name="mine_select" size={24} />}
          </button>
        ))}
      </div>
    </div>
  )
})
