import { type CSSProperties, useLayoutEffect, useRef, useState } from 'react'
import { navigator } from '../../../core/navigator/Navigator'
import { S } from '../../../l10n/S'
import styles from './AnimatedScaleOverlay.module.css'
import { supportsPageBlur } from './blurPage'
import type { LongPressMenu } from './MessageLongTapVerticalTools'
import { MessageVerticalItems } from './MessageVerticalItems'
import { NewsZanPopup } from './NewsZanPopup'
import { cloneWithParent, getUnscaledBoundsInPage } from './pressedElement'

interface Props {
  pressed: HTMLElement
  menu: LongPressMenu
}

/** The menu of a pressed message: the message in front of the blurred page, between the reactions and the actions. */
export function AnimatedScaleOverlay({ pressed, menu }: Props) {
  const { isMe, items, onItemTap, onEmoSelect, currentSelectEmoIndex } = menu
  const lifted = useRef<HTMLDivElement>(null)
  const [{ top, left, width, height }] = useState(() => getUnscaledBoundsInPage(pressed))
  const isClosed = useRef(false)
  const close = (choice?: () => void) => {
    // Releasing the finger on an emoji may count both as the end of a slide and as a tap.
    if (!isClosed.current) navigator.pop(choice)
    isClosed.current = true
  }

  useLayoutEffect(() => {
    lifted.current!.replaceChildren(cloneWithParent(pressed))
    // Not hidden with `visibility`, so that it keeps the keyboard focus.
    pressed.style.opacity = '0'
    return () => {
      pressed.style.opacity = ''
    }
  }, [pressed])

  const customProperties = {
    '--items': items.length,
    '--pairs': Math.ceil(items.length / 2),
    '--pressed-top': `${top}px`,
    '--pressed-height': `${height}px`,
  } as CSSProperties
  return (
    // biome-ignore lint/a11y: can also be closed with the back button
    <div
      className={styles.overlay}
      data-side={isMe ? 'right' : 'left'}
      style={customProperties}
      onClick={() => close()}
    >
      <h2 hidden>{S.current.message}</h2>
      <div className={styles.backdrop} data-alone={!supportsPageBlur() || undefined} />
      <div ref={lifted} className={styles.lifted} style={{ left, width }} />
      {onEmoSelect && (
        <div className={styles.reactions}>
          <NewsZanPopup
            currentSelectEmoIndex={currentSelectEmoIndex}
            onSelect={(emoji) => close(() => onEmoSelect(emoji))}
          />
        </div>
      )}
      <div className={styles.menu}>
        <div>
          {items.map((item) => (
            <MessageVerticalItems key={item} type={item} onTap={() => close(() => onItemTap(item))} />
          ))}
        </div>
      </div>
    </div>
  )
}
