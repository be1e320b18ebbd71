import { observer } from 'mobx-react-lite'
import { type SnackCard, snackBar } from '../../core/feedback/SnackBar'
import { PictureIcon } from '../widgets/PictureIcon'
import styles from './SnackBarView.module.css'

/** The place for good news is always there: a screen reader tells only what comes into one that it knows. */
export const SnackBarView = observer(function SnackBarView() {
  const isFailure = snackBar.current?.kind === 'fail'
  return (
    <>
      <div role="status">{!isFailure && <Card />}</div>
      {isFailure && <Card />}
    </>
  )
})

const Card = observer(function Card() {
  const { current, isLeaving, serial } = snackBar
  if (!current) return null

  const { kind, position, text, backgroundColor, textColor } = current
  return (
    // biome-ignore lint/a11y: a tap only hurries what happens by itself
    <div
      key={serial}
      className={[styles.card, styles[kind], styles[position], isLeaving && styles.leaving].join(' ')}
      ref={liftOverComposer}
      style={{ backgroundColor, color: textColor }}
      role={kind === 'fail' ? 'alert' : undefined}
      onClick={() => snackBar.leave()}
    >
      <Sign kind={kind} />
      <span>{text}</span>
    </div>
  )
})

/** What somebody is writing stays in sight, and what they may want to tap meanwhile. */
function liftOverComposer(card: HTMLElement | null): void {
  const page = [...document.querySelectorAll('[data-route]:not([data-leaving])')].at(-1)
  const composer = page?.querySelector('[data-docked]')
  if (!card || !composer) return
  const height = card.offsetParent!.getBoundingClientRect().bottom - composer.getBoundingClientRect().top
  card.style.setProperty('--docked', `${Math.max(0, height)}px`)
}

function Sign({ kind }: { kind: SnackCard['kind'] }) {
  if (kind === 'info') return null
  if (kind === 'copied') return <PictureIcon name="copied" size={20} />
  return (
    <svg className={styles.sign} viewBox="0 0 24 24" aria-hidden>
      <circle cx="12" cy="12" r="10" />
      <path d={kind === 'fail' ? 'M12 7v6.2M12 16.8v.1' : 'm7.4 12.4 3.2 3.2 6-6.6'} />
    </svg>
  )
}
