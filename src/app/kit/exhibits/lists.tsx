import { useState } from 'react'
import { RefreshableList } from '../../../ui/widgets/lists/RefreshableList'
import type { FooterState } from '../../../ui/widgets/lists/SmartFooterLay'
import { Piece } from '../Exhibit'

export const exhibit = { title: 'Lists', render: () => <Numbers /> }

const pause = (time: number) => new Promise((resolve) => setTimeout(resolve, time))

function Numbers() {
  const [count, setCount] = useState(20)
  const [footer, setFooter] = useState<FooterState>('idle')

  const refresh = async () => {
    await pause(1000)
    setCount(20)
    setFooter('idle')
  }
  const loadMore = async () => {
    setFooter('loading')
    await pause(800)
    setCount(count + 20)
    setFooter(footer === 'idle' && count === 40 ? 'failed' : count >= 60 ? 'noMore' : 'idle')
  }
  return (
    <RefreshableList onRefresh={refresh} onLoadMore={loadMore} footer={footer}>
      {Array.from({ length: count }, (_, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a row is its number
        <Piece key={index} name={`Row ${index + 1}`}>
          Pull down to begin again
        </Piece>
      ))}
    </RefreshableList>
  )
}
