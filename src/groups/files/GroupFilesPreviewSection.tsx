import { observer } from 'mobx-react-lite'
import { useState } from 'react'
import { S } from '../../l10n/S'
import type { GroupChatFile } from '../../model/group/GroupChatFile'
import { CommonErrorWidget } from '../../ui/widgets/CommonErrorWidget'
import { SvgIcon } from '../../ui/widgets/SvgIcon'
import { FileIcon } from './FileIcon'
import styles from './GroupFilesPreviewSection.module.css'

interface Props {
  /** Undefined while they aren't known. */
  files: readonly GroupChatFile[] | undefined
  onTap: () => void
}

/** The newest files, as a way to all of them. */
export const GroupFilesPreviewSection = observer(function GroupFilesPreviewSection({ files, onTap }: Props) {
  // Those that come late, or not at all, move nothing under the finger.
  const [isPlaceKept] = useState(!files)
  return (
    <button type="button" className={styles.section} onClick={onTap}>
      <span className={styles.head}>
        {S.current.groupFiles}
        <SvgIcon name="go" size={16} />
      </span>
      {(isPlaceKept || !!files?.length) && (
        <span className={styles.files}>
          {!files?.length && <small>{files ? S.current.noMoreFiles : '…'}</small>}
          {files?.slice(0, 5).map((file) => (
            <span key={file.id} className={styles.file}>
              <CommonErrorWidget resetKey={file}>
                <FileIcon file={file} size={40} showLabel />
                <small>{file.title}</small>
              </CommonErrorWidget>
            </span>
          ))}
        </span>
      )}
    </button>
  )
})
