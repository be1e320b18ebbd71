import { navigator } from '../../core/navigator/Navigator'
import { S } from '../../l10n/S'
import { units } from '../../ui/look/units'
import type { PictureName } from '../../ui/pictures/PictureName'
import { PictureIcon } from '../../ui/widgets/PictureIcon'
import { TapHigh } from '../../ui/widgets/TapHigh'
import type { DeckActions } from './DeckActions'
import styles from './SlideDownloadMenu.module.css'

export function SlideDownloadMenu({ top, actions }: { top: number; actions: DeckActions }) {
  const choose = (download: () => void) => () => {
    navigator.pop()
    download()
  }
  const options: [PictureName, string, () => void][] = [
    ['ic_ppt_pdf', 'PDF', choose(() => actions.downloadAsPDF())],
    ['ic_ppt_ppt', 'PPTX', choose(() => actions.downloadAsPPTX())],
  ]
  return (
    <TapHigh className={styles.cover} onTap={() => navigator.pop()}>
      <h2 hidden>{S.current.download}</h2>
      <div className={styles.card} style={{ top: `calc(${top}px + ${units(20)})` }}>
        {options.map(([icon, label, onTap]) => (
          <TapHigh key={label} className={styles.option} onTap={onTap}>
            <PictureIcon name={icon} size={20} />
            {label}
          </TapHigh>
        ))}
      </div>
    </TapHigh>
  )
}
