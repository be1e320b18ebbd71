import { useCallback, useEffect, useState } from 'react'
import { useRetryOnline } from '../../ui/screen/useRetryOnline'
import { GlobalNetUtils } from './GlobalNetUtils'

/** What the cheapest plan costs, as the store writes it; empty until that is known. */
export function useFirstPrice(): string {
  const [price, setPrice] = useState('')
  const load = useCallback(async () => {
    const product = await GlobalNetUtils.onFetchFirstCommodityPrice()
    setPrice(product?.price ?? '')
  }, [])
  useEffect(() => void load(), [load])
  useRetryOnline(price ? undefined : load)
  return price
}
