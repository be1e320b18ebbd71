/*
 * Simulates a paged list with timers, so that refreshing, loading more, a failed page and the end
 * of the list can all be tried.
 */
import { useState } from 'react'
import { RefreshableList } from '../../../ui/widgets/lists/RefreshableList'
import type { FooterState } from '../../../ui/widgets/lists/SmartFooterLay'
import { Example } from '../Exhibit'

export const exhibit = { title: 'Lists', render: () => <NumberList /> }

const delay = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms))

function NumberList() {
  const [count, setCount] = useState(20)
  const [footer, setFooter] = useState<FooterState>('idle')

  const refresh = async () => {
    await delay(1000)
    setCount(20)
    setFooter('idle')
  }
  const loadMore = async () => {
    setFooter('loading')
    await delay(800)
    // `footer` is still the value from before this call, since setFooter only affects later
    // renders. At 40 rows an idle footer therefore fails, and a retry from 'failed' succeeds. The
    // rows go 20, 40, failure, 60, 80, then 'noMore'.
    const failsOnThirdPage = footer === 'idle' && count === 40
    if (failsOnThirdPage) return setFooter('failed')
    setCount(count + 20)
    setFooter(count >= 60 ? 'noMore' : 'idle')
  }
  return (
    <RefreshableList onRefresh={refresh} onLoadMore={loadMore} footerState={footer}>
      {Array.from({ length: count }, (_, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: rows are identified by their number
        <Example key={index} name={`Row ${index + 1}`}>
          Pull down to begin again
        </Example>
      ))}
    </RefreshableList>
  )
}
