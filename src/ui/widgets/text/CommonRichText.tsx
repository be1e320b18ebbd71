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
  /** Shown in the full-screen view. Defaults to `children`. */
  fullContent?: ReactNode
  /** `children` are only the beginning of the text. */
  isTruncated?: boolean
}

/** Message text. If it's longer than `maxLines`, "View all" or a double tap shows all of it full-screen. */
export const CommonRichText = observer(function CommonRichText({
  maxLines,
  className = '',
  children,
  fullContent = children,
  isTruncated = false,
}: Props) {
  const text = useRef<HTMLDivElement>(null)
  const [isOverflowing, setOverflowing] = useState(false)
  // Runs after every render, because the text may have changed.
  useLayoutEffect(() => {
    const { current } = text
    return observeSize(current!, () => setOverflowing(current!.scrollHeight > current!.clientHeight + 1))
  })
  const hasMore = isOverflowing || isTruncated

  const openFullText = () => void messageDetailPage.open({ children: fullContent })
  return (
    <div className={className}>
      {/* biome-ignore lint/a11y: the link below does the same */}
      <div
        ref={text}
        className={styles.text}
        style={{ WebkitLineClamp: maxLines }}
        onDoubleClick={hasMore ? openFullText : undefined}
      >
        {children}
      </div>
      {hasMore && (
        <TapHigh className={styles.link} onTap={openFullText}>
          {S.current.viewAll}
        </TapHigh>
      )}
    </div>
  )
})
