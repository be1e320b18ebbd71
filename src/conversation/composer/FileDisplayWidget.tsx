import { useEffect, useRef } from 'react'
import { S } from '../../l10n/S'
import type { MessageUploadModel } from '../../model/message/MessageUploadModel'
import { Thumbnail } from '../../ui/media/picker/Thumbnail'
import { CommonErrorWidget } from '../../ui/widgets/CommonErrorWidget'
import { Spinner } from '../../ui/widgets/Spinner'
import { SvgIcon } from '../../ui/widgets/SvgIcon'
import styles from './FileDisplayWidget.module.css'

interface Props {
  files: readonly MessageUploadModel[]
  /** More photos are being looked at, which takes a moment for each. */
  isReadingFiles?: boolean
  onRemove: (path: string) => void
  onRetry: (path: string) => void
}

/** What is attached, and how far it is uploaded. */
export function FileDisplayWidget({ files, isReadingFiles = false, onRemove, onRetry }: Props) {
  const strip = useRef<HTMLUListElement>(null)
  const count = files.length
  const known = useRef(count)
  useEffect(() => {
    // What joins the others comes into sight; a new strip is seen from its beginning.
    const isJoining = known.current > 0 && count > known.current
    known.current = count
    if (isJoining) strip.current?.scrollTo({ left: strip.current.scrollWidth, behavior: 'smooth' })
  }, [count])

  if (count === 0 && !isReadingFiles) return null
  return (
    <ul ref={strip} className={styles.strip}>
      {files.map(({ path, status }) => (
        <li key={path} className={styles.file}>
          <div className={styles.picture}>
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
        <li className={`${styles.file} ${styles.picture}`}>
          <span className={styles.overlay}>
            <Spinner size={18} color="var(--brand-soft)" />
          </span>
        </li>
      )}
    </ul>
  )
}
