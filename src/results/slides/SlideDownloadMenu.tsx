/*
 * Offers the deck as PDF or PPTX on a card placed relative to the button that opened it. A tap on
 * the cover closes the menu, and a choice closes it and then runs the matching action.
 */
import { navigator } from '../../core/navigator/Navigator'
import { S } from '../../l10n/S'
import { scaledLength } from '../../ui/look/scaledLength'
import type { SvgName } from '../../ui/pictures/SvgName'
import { SvgIcon } from '../../ui/widgets/SvgIcon'
import { TapHigh } from '../../ui/widgets/TapHigh'
import type { SlideDeckActions } from './SlideDeckActions'
import styles from './SlideDownloadMenu.module.css'

export function SlideDownloadMenu({ top, actions }: { top: number; actions: SlideDeckActions }) {
  // The order matters: the actions open dialogs, and a `pop` after that could close the new dialog
  // instead of this menu.
  const closeAndRun = (download: () => void) => () => {
    navigator.pop()
    download()
  }
  // The label also serves as the React key, so it must be unique.
  const options: [SvgName, string, () => void][] = [
    ['ic_ppt_pdf', 'PDF', closeAndRun(() => actions.downloadAsPDF())],
    ['ic_ppt_ppt', 'PPTX', closeAndRun(() => actions.showDesktopLinkForPPTX())],
  ]
  return (
    <TapHigh className={styles.cover} onTap={() => navigator.pop()}>
      <h2 hidden>{S.current.download}</h2>
      <div className={styles.card} style={{ top: `calc(${top}px + ${scaledLength(20)})` }}>
        {options.map(([icon, label, onTap]) => (
          <TapHigh key={label} className={styles.option} onTap={onTap}>
            <SvgIcon name={icon} size={20} />
            {label}
          </TapHigh>
        ))}
      </div>
    </TapHigh>
  )
}
