/*
 * Shows a list of pictures and films in a full-screen pager, starting at a given index. The pager
 * calls back with an index for the buttons and with a page number for the content, and both look
 * it up in the same `items`, so the download button saves the item it was drawn for.
 */
import { observer } from 'mobx-react-lite'
import { navigator } from '../../core/navigator/Navigator'
import { S } from '../../l10n/S'
import type { MediaItem } from '../../model/product/MediaItem'
import { FullScreenPager } from '../../ui/media/viewer/FullScreenPager'
import { ViewerImage } from '../../ui/media/viewer/ViewerImage'
import { CommonIconWidget } from '../../ui/widgets/images/CommonIconWidget'
import { TapHigh } from '../../ui/widgets/TapHigh'
import { downloadMedia } from '../downloadMedia'
import styles from './MediaPreviewPage.module.css'

interface Props {
  items: readonly MediaItem[]
  initialIndex: number
  /**
   * Without this handler, the remix button is left out.
   */
  onRemix?: (() => void) | undefined
}

/** A conversation's pictures and films, one at a time. */
export const MediaPreviewPage = observer(function MediaPreviewPage({ items, initialIndex, onRemix }: Props) {
  // Closes the preview first, so that `pop` can't remove a page that the handler opens.
  const remix = () => {
    navigator.pop()
    onRemix?.()
  }
  const actions = (index: number) => (
    <>
      {onRemix && (
        <TapHigh className={styles.remix} onTap={remix}>
          {S.current.remix}
        </TapHigh>
      )}
      <CommonIconWidget
        icon="ic_new_icon_download"
        label={S.current.download}
        onTap={() => void downloadMedia(items[index]!.url)}
      />
    </>
  )
  return (
    <FullScreenPager count={items.length} initialIndex={initialIndex} actions={actions}>
      {(page, isInSight) => {
        // A film is rendered only while in sight: swiping away removes the element, which ends
        // playback, and coming back starts it anew.
        const { type, url, thumbnail, cover } = items[page]!
        if (type === 'image') return <ViewerImage item={{ url, thumbnail }} />
        return (
          isInSight && (
            // biome-ignore lint/a11y/useMediaCaption: nobody has written any
            <video className={styles.film} src={url} poster={cover} autoPlay loop playsInline />
          )
        )
      }}
    </FullScreenPager>
  )
})
