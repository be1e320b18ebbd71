import type { AppStore } from './AppStore'
import { DemoAppStore, type DemoAppStoreOptions } from './DemoAppStore'
import { DigitalGoodsStore } from './DigitalGoodsStore'

/** Undefined if there is no store. `environment` is only used by the demo store. */
export async function connectToAppStore(environment: DemoAppStoreOptions): Promise<AppStore | undefined> {
  const phoneStore = await DigitalGoodsStore.open()
  if (phoneStore) return phoneStore
  const demoStoreUrl: string | undefined = import.meta.env.VITE_STORE
  return demoStoreUrl ? new DemoAppStore(demoStoreUrl, environment) : undefined
}
