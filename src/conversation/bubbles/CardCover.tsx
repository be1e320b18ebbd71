import { runInAction } from 'mobx'
import { observer } from 'mobx-react-lite'
import { type ReactNode, useEffect, useState } from 'react'
import type { SvgName } from '../../ui/pictures/SvgName'
import { svgUrl } from '../../ui/pictures/svgUrl'
import { FailCheckCacheNetworkImage } from '../../ui/widgets/images/FailCheckCacheNetworkImage'
import { useConversation } from '../Conversation'
import styles from './CardCover.module.css'
import type { BubbleProps } from './frame/BubbleProps'

interface Props extends BubbleProps {
  /** Image URLs, best first. Only the first three are tried. */
  urls: readonly (string | undefined)[]
  /** Illustration to show if no image loads. */
  placeholder: SvgName
}

/** The cover image of a card. The result is cached while the conversation is open, even if there is no image. */
export const CardCover = observer(function CardCover({ message, urls, placeholder }: Props) {
  const { coverUrlCache } = useConversation().controller
  const { imMessageId: id } = message
  const cachedUrl = id && coverUrlCache.get(id)
  /** Set when no image was found. Keeps the placeholder visible during retries after a reconnect, to avoid flashing. */
  const [isMissing, setMissing] = useState(false)
  const placeholderImage = <img src={svgUrl(placeholder)} alt="" draggable={false} />
  const cacheUrl = (url: string) => {
    if (id) runInAction(() => coverUrlCache.set(id, url))
  }
  const cachePlaceholder = () => {
    cacheUrl(svgUrl(placeholder))
    setMissing(true)
  }
  return (
    <div className={styles.cover}>
      <FailCheckCacheNetworkImage
        urls={cachedUrl ? [cachedUrl] : urls.flatMap((url) => url || []).slice(0, 3)}
        placeholder={isMissing ? placeholderImage : undefined}
        onShown={cacheUrl}
        errorBuilder={() => <NotifyWhenShown onShown={cachePlaceholder}>{placeholderImage}</NotifyWhenShown>}
      />
    </div>
  )
})

function NotifyWhenShown({ children, onShown }: { children: ReactNode; onShown: () => void }) {
  useEffect(onShown)
  return children
}
