import { observer } from 'mobx-react-lite'
import { createPortal } from 'react-dom'
import { S } from '../../l10n/S'
import { useSeconds } from '../../ui/screen/useSeconds'
import { PictureIcon } from '../../ui/widgets/PictureIcon'
import { TapHigh } from '../../ui/widgets/TapHigh'
import styles from './CallFloatingButtonWidget.module.css'
import { formatTime } from './formatTime'
import { useDocking } from './useDocking'

interface Props {
  /** Of the call that goes on; absent while one waits for an answer. */
  startedAt: number | undefined
  onTap: () => void
}

/** The way back to a call, over all pages. */
export const CallFloatingButtonWidget = observer(function CallFloatingButtonWidget({
  startedAt,
  onTap,
}: Props) {
  const { isDocked, side, undock, floating } = useDocking(140)
  return createPortal(
    <div className={styles.phone}>
      <div {...floating}>
        {isDocked ? (
          <TapHigh className={styles.tab} data-side={side} aria-label={S.current.inAVoiceCall} onTap={undock}>
            <PictureIcon name="icon_arrow_white" size={20} />
          </TapHigh>
        ) : (
          <TapHigh className={styles.button} aria-label={S.current.inAVoiceCall} onTap={onTap}>
            <PictureIcon name="phone_call" size={24} />
            {startedAt === undefined ? S.current.waiting : <Time since={startedAt} />}
          </TapHigh>
        )}
      </div>
    </div>,
    document.body,
  )
})

const Time = ({ since }: { since: number }) => <time>{formatTime(useSeconds(since))}</time>
