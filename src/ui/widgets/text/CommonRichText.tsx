import { observer } from 'mobx-react-lite'
import { type ReactNode, useLayoutEffect, useRef, useState } from 'react'
import { page } from '../../../core/navigator/page'
import { S } from '../../../l10n/S'
import { whenLaidOut } from '../../screen/whenLaidOut'
import { TapHigh } from '../TapHigh'
import { ChatMessageDetail } from './ChatMessageDetail'
import styles from './CommonRichText.module.css'

const detail = page('/ChatMessageDetail', () => ChatMessageDetail, { kind: 'dialog' })

interface Props {
  maxLines: number
  className?: string
  /** The text, with its mentions highlighted. */
  children: ReactNode
  /** What the reading view shows in place of them. */
  whole?: ReactNode
  /** There is more of the text than `children`. */
  isShortened?: boolean
}

/** The text of a message. A long one is cut, and its rest is a tap on "View all" or a double tap away. */
export const CommonRichText = observer(function CommonRichText({
  maxLines,
  className = '',
  children,
  whole = children,
  isShortened = false,
}: Props) {
  const text = useRef<HTMLDivElement>(null)
  const [isOverflowing, setOverflowing] = useState(false)
  // After every drawing: the text may have changed.
  useLayoutEffect(() => {
    const { current } = text
    return whenLaidOut(current!, () => setOverflowing(current!.scrollHeight > current!.clientHeight + 1))
  })
  const isCut = isOverflowing || isShortened

  const open = () => void detail.open({ children: whole })
  return (
    <div className={className}>
      {/* biome-ignore lint/a11y: the link below does the same */}
      <div
        ref={text}
        className={styles.text}
        style={{ WebkitLineClamp: maxLines }}
        onDoubleClick={isCut ? open : undefined}
      >
        {children}
      </div>
      {isCut && (
        <TapHigh className={styles.link} onTap={open}>
          {S.current.viewAll}
        </TapHigh>
      )}
    </div>
  )
})
