import { runInAction } from 'mobx'
import { observer } from 'mobx-react-lite'
import { useEffect, useState } from 'react'
import { S } from '../../../l10n/S'
import { searchResultImageViewer } from '../../../ui/pages'
import { svgUrl } from '../../../ui/pictures/svgUrl'
import { BuildShimmerContainer } from '../../../ui/widgets/images/BuildShimmerContainer'
import { NetworkImage } from '../../../ui/widgets/images/NetworkImage'
import { TapHigh } from '../../../ui/widgets/TapHigh'
import { useConversation } from '../../Conversation'
import type { BubbleProps } from '../frame/BubbleProps'
import { findFirstLoadableImage } from './findFirstLoadableImage'
import styles from './SearchResultImages.module.css'

const placeholderUrl = svgUrl('template_list_image_placeholder')

/** An image that the assistant has found, shown above its answer. Tapping it shows all of them. */
export const SearchResultImages = observer(function SearchResultImages({ message }: BubbleProps) {
  const links = message.payload?.image_links ?? []
  if (links.length === 0) return null
  const items = links.map(({ url = '' }) => ({ url }))
  return (
    <TapHigh
      className={styles.banner}
      aria-label={S.current.image}
      onTap={() => void searchResultImageViewer.open({ items })}
    >
      <FirstValidImage message={message} urls={items.map(({ url }) => url)} />
      {links.length > 1 && <span className={styles.more}>{S.current.more}</span>}
    </TapHigh>
  )
})

/**
 * Shows the first image that loads. The result is cached until the conversation is closed, or until the next reconnect
 * if none has loaded.
 */
const FirstValidImage = observer(function FirstValidImage({
  message,
  urls,
}: BubbleProps & { urls: readonly string[] }) {
  const { coverUrlCache } = useConversation().controller
  // The messaging service's id, because some answers have no back-end id.
  const id = message.imMessageId ?? ''
  const url = coverUrlCache.get(id)
  const isCached = url !== undefined
  // True if no image has loaded in time. Shows the placeholder until one does.
  const [isLate, setLate] = useState(false)

  // biome-ignore lint/correctness/useExhaustiveDependencies: the images stay the same while an answer is streaming
  useEffect(() => {
    if (isCached) return
    const abortController = new AbortController()
    void findFirstLoadableImage(urls, abortController.signal, () => setLate(true)).then(
      (validUrl = placeholderUrl) => {
        if (!abortController.signal.aborted) runInAction(() => coverUrlCache.set(id, validUrl))
      },
    )
    return () => abortController.abort()
  }, [id, isCached])

  const placeholderImage = <img src={placeholderUrl} alt="" />
  return (
    <NetworkImage
      url={url ?? urls[0]!}
      placeholder={isLate ? placeholderImage : <BuildShimmerContainer />}
      errorView={placeholderImage}
    />
  )
})
