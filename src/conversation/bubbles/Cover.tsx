import { runInAction } from 'mobx'
import { observer } from 'mobx-react-lite'
import { type ReactNode, useEffect, useState } from 'react'
import type { PictureName } from '../../ui/pictures/PictureName'
import { picture } from '../../ui/pictures/picture'
import { FailCheckCacheNetworkImage } from '../../ui/widgets/images/FailCheckCacheNetworkImage'
import { useConversation } from '../Conversation'
import styles from './Cover.module.css'
import type { BodyProps } from './frame/BodyProps'

interface Props extends BodyProps {
  /** Addresses of which the first three may do, the best first. */
  urls: readonly (string | undefined)[]
  /** The drawing for want of a picture. */
  standIn: PictureName
}

/** The picture on a card. Once it is found, or found missing, it stays for as long as the conversation is open. */
export const Cover = observer(function Cover({ message, urls, standIn }: Props) {
  const { coverUrlCache } = useConversation().controller
  const { imMessageId: id } = message
  const found = id && coverUrlCache.get(id)
  /** It is looked for again whenever the network is back, and nothing is to flash then. */
  const [isMissing, setMissing] = useState(false)
  const drawing = <img src={picture(standIn)} alt="" draggable={false} />
  const settle = (source: string) => {
    if (id) runInAction(() => coverUrlCache.set(id, source))
  }
  const settleWithout = () => {
    settle(picture(standIn))
    setMissing(true)
  }
  return (
    <div className={styles.cover}>
      <FailCheckCacheNetworkImage
        urls={found ? [found] : urls.flatMap((url) => url || []).slice(0, 3)}
        placeholder={isMissing ? drawing : undefined}
        onShown={settle}
        errorBuilder={() => <StandIn onShown={settleWithout}>{drawing}</StandIn>}
      />
    </div>
  )
})

function StandIn({ children, onShown }: { children: ReactNode; onShown: () => void }) {
  useEffect(onShown)
  return children
}
