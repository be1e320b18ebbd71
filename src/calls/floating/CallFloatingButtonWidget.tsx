/*
 * Renders the button into `document.body`, with its position and docking taken from
 * `useDragAndDock`. Docked, it is a small tab at one side; otherwise it shows the call's duration,
 * or a waiting label without a start time.
 */
import { observer } from 'mobx-react-lite'
import { createPortal } from 'react-dom'
import { S } from '../../l10n/S'
import { useSecondsSince } from '../../ui/screen/useSecondsSince'
import { SvgIcon } from '../../ui/widgets/SvgIcon'
import { TapHigh } from '../../ui/widgets/TapHigh'
import styles from './CallFloatingButtonWidget.module.css'
import { formatDuration } from './formatDuration'
import { useDragAndDock } from './useDragAndDock'

interface Props {
  /** The start time of the active call. Undefined for an incoming call. */
  startedAt: number | undefined
  /**
   * Not called from the docked tab, where a tap runs `undock` instead.
   */
  onTap: () => void
}

/** Floats above all pages and leads back to a call. */
export const CallFloatingButtonWidget = observer(function CallFloatingButtonWidget({
  startedAt,
  onTap,
}: Props) {
  // `containerProps` goes on the wrapper, which stays mounted while its content switches between
  // tab and button.
  const { isDocked, side, undock, containerProps } = useDragAndDock(140)
  return createPortal(
    <div className={styles.phone}>
      <div {...containerProps}>
        {isDocked ? (
          <TapHigh className={styles.tab} data-side={side} aria-label={S.current.inAVoiceCall} onTap={undock}>
            <SvgIcon name="icon_arrow_white" size={20} />
          </TapHigh>
        ) : (
          <TapHigh className={styles.button} aria-label={S.current.inAVoiceCall} onTap={onTap}>
            <SvgIcon name="phone_call" size={24} />
            {startedAt === undefined ? S.current.waiting : <CallDuration since={startedAt} />}
          </TapHigh>
        )}
      </div>
    </div>,
    document.body,
  )
})

/**
 * A component of its own, because a hook can't be called conditionally and there may be no start
 * time. 3675 seconds show as "01:01:15".
 */
const CallDuration = ({ since }: { since: number }) => <time>{formatDuration(useSecondsSince(since))}</time>
