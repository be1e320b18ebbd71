import { observer } from 'mobx-react-lite'
import { type CSSProperties, useState } from 'react'
import { SandboxedPage } from '../../ui/media/foreign/SandboxedPage'
import styles from './Slide.module.css'
import type { SlideDeck } from './SlideDeck'

interface Props {
  deck: SlideDeck
  /** Until it is there, room is made for it. */
  html: string | undefined
  page: number
  /** Only then it takes memory: of the others just the place is kept. */
  shouldRender: boolean
  onShown: () => void
}

/** One slide, drawn at the width it was made for and fitted by `--scale`. */
export const Slide = observer(function Slide({ deck, html, page, shouldRender, onShown }: Props) {
  const [wasShown, setShown] = useState(false)
  const measured = (height: number) => {
    deck.setSlideHeight(page, height)
    setShown(true)
  }
  return (
    <div
      className={`${styles.slide} ${wasShown ? styles.shown : ''}`}
      style={{ '--height': deck.heightOf(page) } as CSSProperties}
    >
      {shouldRender && (
        <div className={styles.sheet}>
          <SandboxedPage html={html} title={String(page + 1)} onLoad={onShown} onHeightChange={measured} />
        </div>
      )}
    </div>
  )
})
