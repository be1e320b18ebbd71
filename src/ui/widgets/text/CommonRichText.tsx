import { observer } from 'mobx-react-lite'
import { type ReactNode, useLayoutEffect, useRef, useState } from 'react'
import { page } from '../../../core/navigator/page'
import { S } from '../../../l10n/S'
import { observeSize } from '../../screen/observeSize'
import { TapHigh } from '../TapHigh'
import { ChatMessageDetail } from './ChatMessageDetail'
import styles from './CommonRichText.module.css'

const messageDetailPage = page('/ChatMessageDetail', () => ChatMessageDetail, { kind: 'dialog' })

interface Props {
  maxLines: number
  className?: string
  /** The text, with its mentions highlighted. */
  children: ReactNode
  /** What the reading view shows in place of them. */
  fullContent?: ReactNode
  /** There is more of the text than `children`. */
  isTruncated?: boolean
}

/** The text of a message. A long one is cut, and its rest is a tap on "View all" or a double tap away. */
export const CommonRichText = observer(function CommonRichText({
  maxLines,
  className = '',
  children,
  fullContent = children,
  isTruncated = false,
}: Props) {
  const text = useRef<HTMLDivElement>(null)
  const [isOverflowing, setOverflowing] = useState(false)
  // After every drawing: the text may have changed.
  useLayoutEffect(() => {
    const { current } = text
    return observeSize(current!, () => setOverflowing(current!.scrollHeight > current!.clientHeight + 1))
  })
  const isCut = isOverflowing || isTruncated

  const open = () => void messageDetailPage.open({ children: fullContent })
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
