import { observer } from 'mobx-react-lite'
import { S } from '../../l10n/S'
import type { GroupChatFile } from '../../model/group/GroupChatFile'
import { PictureIcon } from '../../ui/widgets/PictureIcon'
import { FileIcon } from './FileIcon'
import styles from './GroupFilesPreviewSection.module.css'

interface Props {
  files: readonly GroupChatFile[]
  onTap: () => void
}

/** The newest files, as a way to all of them. */
export const GroupFilesPreviewSection = observer(function GroupFilesPreviewSection({ files, onTap }: Props) {
  return (
    <button type="button" className={styles.section} onClick={onTap}>
      <span className={styles.head}>
        {S.current.groupFiles}
        <PictureIcon name="go" size={16} />
      </span>
      {files.length > 0 && (
        <span className={styles.files}>
          {files.slice(0, 5).map((file) => (
            <span key={file.id} className={styles.file}>
              <FileIcon file={file} size={40} isLabelled />
              <small>{file.title}</small>
            </span>
          ))}
        </span>
      )}
    </button>
  )
})
