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
  /** Addresses of which the first three may do, the best first. */
  urls: readonly (string | undefined)[]
  /** The drawing for want of a picture. */
  placeholder: SvgName
}

/** The picture on a card. Once it is found, or found missing, it stays for as long as the conversation is open. */
export const CardCover = observer(function Cover({ message, urls, placeholder }: Props) {
  const { coverUrlCache } = useConversation().controller
  const { imMessageId: id } = message
  const found = id && coverUrlCache.get(id)
  /** It is looked for again whenever the network is back, and nothing is to flash then. */
  const [isMissing, setMissing] = useState(false)
  const drawing = <img src={svgUrl(placeholder)} alt="" draggable={false} />
  const settle = (source: string) => {
    if (id) runInAction(() => coverUrlCache.set(id, source))
  }
  const settleWithout = () => {
    settle(svgUrl(placeholder))
    setMissing(true)
  }
  return (
    <div className={styles.cover}>
      <FailCheckCacheNetworkImage
        urls={found ? [found] : urls.flatMap((url) => url || []).slice(0, 3)}
        placeholder={isMissing ? drawing : undefined}
        onShown={settle}
        errorBuilder={() => <NotifyWhenShown onShown={settleWithout}>{drawing}</NotifyWhenShown>}
      />
    </div>
  )
})

function NotifyWhenShown({ children, onShown }: { children: ReactNode; onShown: () => void }) {
  useEffect(onShown)
  return children
}
