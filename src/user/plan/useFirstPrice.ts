import { useEffect, useState } from 'react'
import { GlobalNetUtils } from './GlobalNetUtils'

/** What the cheapest plan costs, as the store writes it; empty until that is known. */
export function useFirstPrice(): string {
  const [price, setPrice] = useState('')
  useEffect(() => {
    void GlobalNetUtils.onFetchFirstCommodityPrice().then((product) => setPrice(product?.price ?? ''))
  }, [])
  return price
}
