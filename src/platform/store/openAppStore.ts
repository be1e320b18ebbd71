import type { AppStore } from './AppStore'
import { DemoStore, type StoreEnvironment } from './DemoStore'
import { DigitalGoodsStore } from './DigitalGoodsStore'

/** Undefined where nothing can be bought. Only the stand-in needs the surroundings. */
export async function openAppStore(surroundings: StoreEnvironment): Promise<AppStore | undefined> {
  const phoneStore = await DigitalGoodsStore.open()
  if (phoneStore) return phoneStore
  const address: string | undefined = import.meta.env.VITE_STORE
  return address ? new DemoStore(address, surroundings) : undefined
}
