import { observer } from 'mobx-react-lite'
import { type SnackMessage, snackBar } from '../../core/feedback/SnackBar'
import { SvgIcon } from '../widgets/SvgIcon'
import styles from './SnackBarView.module.css'

/** Keeps the live region for successes mounted, because screen readers only announce changes in existing ones. */
export const SnackBarView = observer(function SnackBarView() {
  const isFailure = snackBar.current?.kind === 'fail'
  return (
    <>
      <div role="status">{!isFailure && <SnackBarCard />}</div>
      {isFailure && <SnackBarCard />}
    </>
  )
})

const SnackBarCard = observer(function SnackBarCard() {
  const { current, isDismissing, currentKey } = snackBar
  if (!current) return null

  const { kind, position, text, backgroundColor, textColor } = current
  return (
    // biome-ignore lint/a11y: a tap only dismisses the card early
    <div
      key={currentKey}
      className={[styles.card, styles[kind], styles[position], isDismissing && styles.leaving].join(' ')}
      ref={positionAboveComposer}
      style={{ backgroundColor, color: textColor }}
      role={kind === 'fail' ? 'alert' : undefined}
      onClick={() => snackBar.dismiss()}
    >
      <StatusIcon kind={kind} />
      <span>{text}</span>
    </div>
  )
})

/** Moves the card up, so that it doesn't cover the composer. */
function positionAboveComposer(card: HTMLElement | null): void {
  const page = [...document.querySelectorAll('[data-route]:not([data-leaving])')].at(-1)
  const composer = page?.querySelector('[data-docked]')
  if (!card || !composer) return
  const coveredHeight =
    card.offsetParent!.getBoundingClientRect().bottom - composer.getBoundingClientRect().top
  card.style.setProperty('--docked', `${Math.max(0, coveredHeight)}px`)
}

function StatusIcon({ kind }: { kind: SnackMessage['kind'] }) {
  if (kind === 'info') return null
  if (kind === 'copied') return <SvgIcon name="copied" size={20} />
  return (
    <svg className={styles.sign} viewBox="0 0 24 24" aria-hidden>
      <circle cx="12" cy="12" r="10" />
      <path d={kind === 'fail' ? 'M12 7v6.2M12 16.8v.1' : 'm7.4 12.4 3.2 3.2 6-6.6'} />
    </svg>
  )
}
