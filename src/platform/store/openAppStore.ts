import type { AppStore } from './AppStore'
import { DigitalGoodsStore } from './DigitalGoodsStore'
import { StandInStore } from './StandInStore'

/** Undefined where nothing can be bought. `headers` say to the stand-in who is buying. */
export async function openAppStore(headers: () => Record<string, string>): Promise<AppStore | undefined> {
  const phoneStore = await DigitalGoodsStore.open()
  if (phoneStore) return phoneStore
  const address: string | undefined = import.meta.env.VITE_STORE
  return address ? new StandInStore(address, headers) : undefined
}
