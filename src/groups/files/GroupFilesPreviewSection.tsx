import { observer } from 'mobx-react-lite'
import { useState } from 'react'
import { S } from '../../l10n/S'
import type { GroupChatFile } from '../../model/group/GroupChatFile'
import { CommonErrorWidget } from '../../ui/widgets/CommonErrorWidget'
import { SvgIcon } from '../../ui/widgets/SvgIcon'
import { FileIcon } from './FileIcon'
import styles from './GroupFilesPreviewSection.module.css'

interface Props {
  /** Undefined until loaded. */
  files: readonly GroupChatFile[] | undefined
  onTap: () => void
}

/** Shows the newest files. A tap opens the list of all files. */
export const GroupFilesPreviewSection = observer(function GroupFilesPreviewSection({ files, onTap }: Props) {
  // Reserves space for files that load later, so that nothing shifts while the user taps.
  const [isSpaceReserved] = useState(!files)
  const hasFiles = files !== undefined && files.length > 0
  return (
    <button type="button" className={styles.section} onClick={onTap}>
      <span className={styles.head}>
        {S.current.groupFiles}
        <SvgIcon name="go" size={16} />
      </span>
      {(isSpaceReserved || hasFiles) && (
        <span className={styles.files}>
          {!hasFiles && <small>{files ? S.current.noMoreFiles : '…'}</small>}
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
