import { useCallback, useEffect, useState } from 'react'
import { useRetryWhenOnline } from '../../ui/screen/useRetryWhenOnline'
import { GlobalNetUtils } from './GlobalNetUtils'

/** Price of the cheapest plan, as formatted by the store. Empty while it's unknown. */
export function useCheapestPlanPrice(): string {
  const [price, setPrice] = useState('')
  const load = useCallback(async () => {
    const product = await GlobalNetUtils.onFetchFirstCommodityPrice()
    setPrice(product?.price ?? '')
  }, [])
  useEffect(() => void load(), [load])
  useRetryWhenOnline(price ? undefined : load)
  return price
}
