import { observer } from 'mobx-react-lite'
import type { ReactNode } from 'react'
import { S } from '../../../l10n/S'
import { SvgIcon } from '../../widgets/SvgIcon'
import { MediaPreviewActionWidget } from './MediaPreviewActionWidget'
import styles from './PreviewActions.module.css'

/** The actions that are available for an item. */
export interface ItemActions {
  download: () => void
  /** Undefined if the item wasn't made with a template. */
  remix: (() => void) | undefined
  customButtons: ReactNode
}

interface Props {
  actions: ItemActions
  /** Placed at the left, apart from the other buttons. */
  leading?: ReactNode
  /** Placed before the download button. */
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
