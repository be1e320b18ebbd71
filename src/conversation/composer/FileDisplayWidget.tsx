/*
 * Renders attachments as a strip that scrolls sideways, where each file has a remove button and,
 * depending on its status, a spinner or a retry button on top. It holds no upload state: the
 * parent passes the files in, and taps go back through the callbacks with the file's path. The one
 * thing it remembers is the previous file count, from which an effect decides whether to scroll.
 */
import { useEffect, useRef } from 'react'
import { S } from '../../l10n/S'
import type { MessageUploadModel } from '../../model/message/MessageUploadModel'
import { Thumbnail } from '../../ui/media/picker/Thumbnail'
import { CommonErrorWidget } from '../../ui/widgets/CommonErrorWidget'
import { Spinner } from '../../ui/widgets/Spinner'
import { SvgIcon } from '../../ui/widgets/SvgIcon'
import styles from './FileDisplayWidget.module.css'

interface Props {
  /**
   * Paths must be unique in here, since they serve as React keys and tell the callbacks which file
   * is meant.
   */
  files: readonly MessageUploadModel[]
  /** True while more photos are being read, which takes a moment for each. */
  isReadingFiles?: boolean
  onRemove: (path: string) => void
  onRetry: (path: string) => void
}

/** The attached files and the status of their uploads. */
export function FileDisplayWidget({ files, isReadingFiles = false, onRemove, onRetry }: Props) {
  const strip = useRef<HTMLUListElement>(null)
  const count = files.length
  // Starts at the current count, so files that are there on mounting don't cause scrolling. Going
  // from 0 to 3 doesn't either, but from 3 to 5 does.
  const previousCount = useRef(count)
  useEffect(() => {
    // Scroll to files that were added to others, but show a new list from its start.
    const hasNewFiles = previousCount.current > 0 && count > previousCount.current
    // Updated on removal too: after 5, 4, 5 files, the last step counts as an addition again.
    previousCount.current = count
    // The browser limits the position to the furthest possible one, so the full width means the
    // end.
    if (hasNewFiles) strip.current?.scrollTo({ left: strip.current.scrollWidth, behavior: 'smooth' })
  }, [count])

  // Has to stay below the hooks, which React needs to run in the same order on every render.
  if (count === 0 && !isReadingFiles) return null
  return (
    <ul ref={strip} className={styles.strip}>
      {files.map(({ path, status }) => (
        <li key={path} className={styles.file}>
          <div className={styles.image}>
            <CommonErrorWidget>
              <Thumbnail path={path} />
            </CommonErrorWidget>
            {status === 'loading' && (
              <span className={styles.overlay}>
                <Spinner size={18} color="var(--brand-soft)" />
              </span>
            )}
            {status === 'failed' && (
              <button
                type="button"
                className={styles.overlay}
                aria-label={S.current.retry}
                onClick={() => onRetry(path)}
              >
                <SvgIcon name="ic_upload_retry" size={20} />
              </button>
            )}
          </div>
          <button
            type="button"
            className={styles.remove}
            aria-label={S.current.remove}
            onClick={() => onRemove(path)}
          >
            <SvgIcon name="ic_message_input_close" size={14} />
          </button>
        </li>
      ))}
      {isReadingFiles && (
        <li className={`${styles.file} ${styles.image}`}>
          <span className={styles.overlay}>
            <Spinner size={18} color="var(--brand-soft)" />
          </span>
        </li>
      )}
    </ul>
  )
}
