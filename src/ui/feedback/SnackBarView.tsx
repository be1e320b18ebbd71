import { observer } from 'mobx-react-lite'
import { type SnackMessage, snackBar } from '../../core/feedback/SnackBar'
import { SvgIcon } from '../widgets/SvgIcon'
import styles from './SnackBarView.module.css'

/** The place for good news is always there: a screen reader tells only what comes into one that it knows. */
export const SnackBarView = observer(function SnackBarView() {
  const isFailure = snackBar.current?.kind === 'fail'
  return (
    <>
      <div role="status">{!isFailure && <SnackBarCard />}</div>
      {isFailure && <SnackBarCard />}
    </>
  )
})

const SnackBarCard = observer(function Card() {
  const { current, isDismissing, currentKey } = snackBar
  if (!current) return null

  const { kind, position, text, backgroundColor, textColor } = current
  return (
    // biome-ignore lint/a11y: a tap only hurries what happens by itself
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

/** What somebody is writing stays in sight, and what they may want to tap meanwhile. */
function positionAboveComposer(card: HTMLElement | null): void {
  const page = [...document.querySelectorAll('[data-route]:not([data-leaving])')].at(-1)
  const composer = page?.querySelector('[data-docked]')
  if (!card || !composer) return
  const height = card.offsetParent!.getBoundingClientRect().bottom - composer.getBoundingClientRect().top
  card.style.setProperty('--docked', `${Math.max(0, height)}px`)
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
