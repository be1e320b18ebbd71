import { observer } from 'mobx-react-lite'
import { navigator } from '../../../core/navigator/Navigator'
import { phrase } from '../../../l10n/phrase'
import { S } from '../../../l10n/S'
import { CustomButton } from '../../widgets/CustomButton'
import { PictureIcon } from '../../widgets/PictureIcon'
import { DialogButtons, dialogButton } from '../DialogButtons'
import { DialogPage } from '../DialogPage'
import { MessageCard } from '../MessageCard'
import styles from './DownloadDialog.module.css'
import type { DownloadLogic } from './DownloadLogic'

interface Props {
  logic: DownloadLogic
  title: string
}

export const DownloadDialog = observer(function DownloadDialog({ logic, title }: Props) {
  const { progress } = logic
  const percent = Math.round(progress * 100)
  const name = title.replace(/\.(ppt|pdf|md)/g, '')
  return (
    // A stray tap would throw away what has taken a while.
    <DialogPage blur={5} onOutsideTap={() => {}}>
      <MessageCard height={220}>
        <div className={styles.head}>
          <PictureIcon name="ic_file_down" size={20} color="#5e57fe" />
          <h2>{S.current.downloadingThePdfTitledTitle(name)}</h2>
        </div>
        <p className={styles.wait}>{phrase.marked(S.current.pleaseWaitUntilTheDownloadIsCompleted, '!')}</p>
        <div className={styles.track} role="progressbar" aria-valuenow={percent}>
          <i
            className={progress < 0.9 ? styles.climbing : undefined}
            style={{ transform: `scaleX(${progress})` }}
          />
        </div>
        <p className={styles.status}>
          {percent}% · {secondsIn(S.language).format(logic.seconds)}
        </p>
        <DialogButtons>
          <span />
          <CustomButton {...dialogButton.cancel} onPressed={() => navigator.pop()}>
            {S.current.cancel}
          </CustomButton>
        </DialogButtons>
      </MessageCard>
    </DialogPage>
  )
})

const secondsIn = (language: string) =>
  new Intl.NumberFormat(language, { style: 'unit', unit: 'second', unitDisplay: 'long' })
