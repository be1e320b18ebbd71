import { useCallback, useEffect, useState } from 'react'
import { useRetryWhenOnline } from '../../ui/screen/useRetryWhenOnline'
import { GlobalNetUtils } from './GlobalNetUtils'

/** What the cheapest plan costs, as the store writes it; empty until that is known. */
export function useCheapestPrice(): string {
  const [price, setPrice] = useState('')
  const load = useCallback(async () => {
    const product = await GlobalNetUtils.onFetchFirstCommodityPrice()
    setPrice(product?.price ?? '')
  }, [])
  useEffect(() => void load(), [load])
  useRetryWhenOnline(price ? undefined : load)
  return price
}
