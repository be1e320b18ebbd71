import type { AppStore } from './AppStore'
import { DigitalGoodsStore } from './DigitalGoodsStore'
import { StandInStore, type Surroundings } from './StandInStore'

/** Undefined where nothing can be bought. Only the stand-in needs the surroundings. */
export async function openAppStore(surroundings: Surroundings): Promise<AppStore | undefined> {
  const phoneStore = await DigitalGoodsStore.open()
  if (phoneStore) return phoneStore
  const address: string | undefined = import.meta.env.VITE_STORE
  return address ? new StandInStore(address, surroundings) : undefined
}
