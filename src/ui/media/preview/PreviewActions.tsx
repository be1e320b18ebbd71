import { observer } from 'mobx-react-lite'
import type { ReactNode } from 'react'
import { S } from '../../../l10n/S'
import { SvgIcon } from '../../widgets/SvgIcon'
import { MediaPreviewActionWidget } from './MediaPreviewActionWidget'
import styles from './PreviewActions.module.css'

/** What can be done with the item of one page. */
export interface ItemActions {
  download: () => void
  /** Absent where no template made it. */
  remix: (() => void) | undefined
  customButtons: ReactNode
}

interface Props {
  actions: ItemActions
  /** At the other end. */
  leading?: ReactNode
  /** Just before the button that saves. */
  children?: ReactNode
}

export const PreviewActions = observer(function PreviewActions({ actions, leading, children }: Props) {
  const { download, remix, customButtons } = actions
  return (
    <div className={styles.bar}>
      {leading}
      <div className={styles.group}>
        {customButtons}
        {remix && (
          <MediaPreviewActionWidget className={styles.remix} onTap={remix}>
            <SvgIcon name="ic_group_template_bulibuli" size={24} />
            {S.current.remix}
          </MediaPreviewActionWidget>
        )}
        {children}
        <MediaPreviewActionWidget label={S.current.download} onTap={download}>
          <SvgIcon name="ic_icon_download" size={18} />
        </MediaPreviewActionWidget>
      </div>
    </div>
  )
})
