/*
 * Lets the user pick an interface language. A tap only marks a language in local state; "Done"
 * loads its texts and stores the choice through `switchLanguage`. After that the page closes and
 * hands back the language's native name. If loading fails, a toast appears and the page stays open
 * with the selection kept.
 */
import { observer } from 'mobx-react-lite'
import { useState } from 'react'
import { showFailToast } from '../../core/feedback/toastUtil'
import { navigator } from '../../core/navigator/Navigator'
import { type Language, languages } from '../../l10n/languages'
import { S } from '../../l10n/S'
import { ComAppBar } from '../../ui/widgets/ComAppBar'
import { SvgIcon } from '../../ui/widgets/SvgIcon'
import { languageSettingsPage } from '../pages'
import styles from './MineLanguagePage.module.css'
import { switchLanguage } from './switchLanguage'

/**
 * The list follows the key order of `languages`. The cast is needed because `Object.keys` is typed
 * as returning plain strings.
 */
const languageCodes = Object.keys(languages) as Language[]

/** Lists all languages by their native names. "Done" applies the selected one. */
export const MineLanguagePage = observer(function MineLanguagePage() {
  // Keeps the language from when the page opened, so the comparison for "Done" has a fixed base
  // even if `S.language` changes during the switch.
  const [currentLanguage] = useState(S.language)
  // Undefined until the user taps a language; until then `selected` is the current one.
  const [newLanguage, setNewLanguage] = useState<Language>()
  const selected = newLanguage ?? currentLanguage

  const applyLanguage = async () => {
    // `aria-disabled` only announces the state and doesn't block clicks, so a tap on "Done"
    // without a choice has to end here.
    if (!newLanguage) return
    try {
      await switchLanguage(newLanguage)
    } catch {
      // `switchLanguage` loads the texts before it stores anything, so the old language is still
      // in place at this point.
      return showFailToast(S.current.networkConnectionLost)
    }
    // The user may have left the page while the texts were loading. Popping without this check
    // would then close some other page.
    if (navigator.top?.name === languageSettingsPage.name) navigator.pop(languages[newLanguage])
  }
  const doneButton = (
    <button
      type="button"
      className={styles.done}
      aria-disabled={selected === currentLanguage}
      onClick={applyLanguage}
    >
      {S.current.done}
    </button>
  )
  return (
    <div className={styles.page}>
      <ComAppBar title={S.current.interfaceLanguage} actions={doneButton} />
      <div className={styles.list} role="radiogroup" aria-label={S.current.interfaceLanguage}>
        {languageCodes.map((code) => (
          <button
            key={code}
            type="button"
            role="radio"
            aria-checked={code === selected}
            lang={code}
            onClick={() => setNewLanguage(code)}
          >
            {languages[code]}
            {code === selected && <SvgIcon name="mine_select" size={24} />}
          </button>
        ))}
      </div>
    </div>
  )
})
