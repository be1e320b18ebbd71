import { runInAction } from 'mobx'
import { observer } from 'mobx-react-lite'
import { useEffect, useState } from 'react'
import { S } from '../../../l10n/S'
import { chatHorizontalScrollMediaViewer } from '../../../ui/pages'
import { svgUrl } from '../../../ui/pictures/svgUrl'
import { BuildShimmerContainer } from '../../../ui/widgets/images/BuildShimmerContainer'
import { NetworkImage } from '../../../ui/widgets/images/NetworkImage'
import { TapHigh } from '../../../ui/widgets/TapHigh'
import { useConversation } from '../../Conversation'
import type { BubbleProps } from '../frame/BubbleProps'
import { findValidImage } from './findValidImage'
import styles from './SearchResultImages.module.css'

const placeholderUrl = svgUrl('template_list_image_placeholder')

/** One of the pictures that the assistant has found, above its answer; a tap shows them all. */
export const SearchResultImages = observer(function FoundImages({ message }: BubbleProps) {
  const links = message.payload?.image_links ?? []
  if (links.length === 0) return null
  const items = links.map(({ url = '' }) => ({ url }))
  return (
    <TapHigh
      className={styles.banner}
      aria-label={S.current.image}
      onTap={() => void chatHorizontalScrollMediaViewer.open({ items })}
    >
      <FirstThatLoads message={message} urls={items.map(({ url }) => url)} />
      {links.length > 1 && <span className={styles.more}>{S.current.more}</span>}
    </TapHigh>
  )
})

/** Looked for once, as long as the conversation is open and there is a network. */
const FirstThatLoads = observer(function FirstThatLoads({
  message,
  urls,
}: BubbleProps & { urls: readonly string[] }) {
  const { coverUrlCache } = useConversation().controller
  // Not every answer has an id of the back end.
  const id = message.imMessageId ?? ''
  const url = coverUrlCache.get(id)
  const isSettled = url !== undefined
  const [isLate, setLate] = useState(false)

  // biome-ignore lint/correctness/useExhaustiveDependencies: an answer that grows has the same pictures
  useEffect(() => {
    if (isSettled) return
    const search = new AbortController()
    void findValidImage(urls, search.signal, () => setLate(true)).then((found = placeholderUrl) => {
      if (!search.signal.aborted) runInAction(() => coverUrlCache.set(id, found))
    })
    return () => search.abort()
  }, [id, isSettled])

  const standIn = <img src={placeholderUrl} alt="" />
  return (
    <NetworkImage
      url={url ?? urls[0]!}
      placeholder={isLate ? standIn : <BuildShimmerContainer />}
      errorView={standIn}
    />
  )
})
