/*
 * Shows a photo at a fixed size, with a retry tile in its place after a failed load. While the
 * tile is visible, the outer tap handler is removed; when the tile unmounts, the flag flips back
 * and the photo can be opened again.
 */
import { useState } from 'react'
import { S } from '../../../l10n/S'
import type { GroupChatAttachmentsModel } from '../../../model/message/GroupChatAttachmentsModel'
import { fileCache } from '../../../platform/files/FileCache'
import { BuildShimmerContainer } from '../../../ui/widgets/images/BuildShimmerContainer'
import { ShimmerCacheNetworkImage } from '../../../ui/widgets/images/ShimmerCacheNetworkImage'
import { TapHigh } from '../../../ui/widgets/TapHigh'
import { RetryImageTile } from '../RetryImageTile'

interface Props {
  photo: GroupChatAttachmentsModel
  onTap: () => void
}

const size = { width: 85, height: 113 }
const maxRetries = 3

/** A photo in a message. If it fails to load, the user can retry up to three times. */
export function PhotoThumbnail({
  photo: { attachment_thumbail_url: thumbnail, attachment_url: url = '' },
  onTap,
}: Props) {
  // An empty thumbnail URL also falls back to the full photo.
  const shownUrl = thumbnail || url
  const [retries, setRetries] = useState(0)
  const [hasFailed, setHasFailed] = useState(false)
  const retry = async () => {
    // The count goes from 0 to 3; after that, the tile stays but tapping it does nothing.
    if (retries === maxRetries) return
    // Invalidates first, because the new key then mounts a fresh image that loads again.
    await fileCache.invalidate(shownUrl)
    setRetries(retries + 1)
  }
  return (
    <TapHigh aria-label={S.current.image} onTap={hasFailed ? undefined : onTap}>
      <ShimmerCacheNetworkImage
        key={retries}
        url={shownUrl}
        borderRadius={10}
        placeholder={<BuildShimmerContainer {...size} />}
        errorView={<RetryImageTile isLight onRetry={() => void retry()} onVisibleChange={setHasFailed} />}
        {...size}
      />
    </TapHigh>
  )
}
