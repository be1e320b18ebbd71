import { observer } from 'mobx-react-lite'
import { type CSSProperties, useState } from 'react'
import { SandboxedPage } from '../../ui/media/foreign/SandboxedPage'
import styles from './Slide.module.css'
import type { SlideDeck } from './SlideDeck'

interface Props {
  deck: SlideDeck
  /** Undefined while the deck is loading. */
  html: string | undefined
  page: number
  /** False for distant slides, which save memory and only reserve their space. */
  shouldRender: boolean
  onShown: () => void
}

/** A slide, rendered at the width it was designed for and scaled by `--scale`. */
export const Slide = observer(function Slide({ deck, html, page, shouldRender, onShown }: Props) {
  const [isShown, setShown] = useState(false)
  const handleHeightChange = (height: number) => {
    deck.setSlideHeight(page, height)
    setShown(true)
  }
  return (
    <div
      className={`${styles.slide} ${isShown ? styles.shown : ''}`}
      style={{ '--height': deck.getSlideHeight(page) } as CSSProperties}
    >
      {shouldRender && (
        <div className={styles.sheet}>
          <SandboxedPage
            html={html}
            title={String(page + 1)}
            onLoad={onShown}
            onHeightChange={handleHeightChange}
          />
        </div>
      )}
    </div>
  )
})
