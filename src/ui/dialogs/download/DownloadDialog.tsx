/*
 * Shows how far a download has come: a bar, the percentage and the seconds passed. The figures are
 * read from a `DownloadLogic`, and as the component is an observer, it renders again when they
 * change. While the progress is below `progressAtDownloadStart`, the bar has an additional style.
 * "Cancel" merely pops the dialog without a result; stopping the download is up to the code that
 * opened it.
 */
import { observer } from 'mobx-react-lite'
import { navigator } from '../../../core/navigator/Navigator'
import { phrase } from '../../../l10n/phrase'
import { S } from '../../../l10n/S'
import { CustomButton } from '../../widgets/CustomButton'
import { SvgIcon } from '../../widgets/SvgIcon'
import { DialogButtons, dialogButtonProps } from '../DialogButtons'
import { DialogCard } from '../DialogCard'
import { DialogPage } from '../DialogPage'
import styles from './DownloadDialog.module.css'
import { type DownloadLogic, progressAtDownloadStart } from './DownloadLogic'

interface Props {
  /**
   * Owned by the caller, which has to run and close it. The dialog only reads from it.
   */
  logic: DownloadLogic
  title: string
}

export const DownloadDialog = observer(function DownloadDialog({ logic, title }: Props) {
  // Has to be read in here: MobX tracks what an observer reads while rendering, so with a value
  // read elsewhere the bar would stand still.
  const { progress } = logic
  // Rounded for the text and for screen readers, so 0.015 becomes 2. The bar itself is scaled by
  // the exact fraction.
  const percent = Math.round(progress * 100)
  // Only for the heading, where "Tides.pdf" becomes "Tides". The logic builds the file name from
  // the title it was given.
  const name = title.replace(/\.(ppt|pdf|md)/g, '')
  return (
    // An accidental tap outside shouldn't cancel a long download.
    <DialogPage backdropBlur={5} onOutsideTap={() => {}}>
      <DialogCard height={220}>
        <div className={styles.head}>
          <SvgIcon name="ic_file_down" size={20} color="#5e57fe" />
          <h2>{S.current.downloadingThePdfTitledTitle(name)}</h2>
        </div>
        <p className={styles.wait}>
          {phrase.withPunctuation(S.current.pleaseWaitUntilTheDownloadIsCompleted, '!')}
        </p>
        <div className={styles.track} role="progressbar" aria-valuenow={percent}>
          <i
            className={progress < progressAtDownloadStart ? styles.climbing : undefined}
            style={{ transform: `scaleX(${progress})` }}
          />
        </div>
        <p className={styles.status}>
          {percent}% · {secondsFormatter(S.language).format(logic.seconds)}
        </p>
        <DialogButtons>
          <span />
          <CustomButton {...dialogButtonProps.cancel} onPressed={() => navigator.pop()}>
            {S.current.cancel}
          </CustomButton>
        </DialogButtons>
      </DialogCard>
    </DialogPage>
  )
})

/**
 * Lets `Intl` choose the plural and the word for the unit: in English, 1 gives "1 second" and 10
 * gives "10 seconds". The language is a parameter so that each render uses the current one.
 */
const secondsFormatter = (language: string) =>
  new Intl.NumberFormat(language, { style: 'unit', unit: 'second', unitDisplay: 'long' })
