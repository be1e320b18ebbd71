import { getWebStorage } from '../../platform/storage/getWebStorage'
import type { Page } from './page'

const storageKeyOf = ({ name }: { name: string }) => `zorvi.open${name}`

/**
 * Saves the props of an open page as JSON, so that it can be reopened after the phone has stopped the app. Only applies
 * to this tab. Returns a function that removes them.
 */
export function persistProps<Props extends object>(page: Page<Props, void>, props: Props): () => void {
  getWebStorage('sessionStorage')?.setItem(storageKeyOf(page), JSON.stringify(props))
  return () => getWebStorage('sessionStorage')?.removeItem(storageKeyOf(page))
}

/** Returns and removes the saved props at startup. Undefined if the page wasn't open. */
export function consumePersistedProps<Props extends object>(page: Page<Props, void>): Props | undefined {
  const json = getWebStorage('sessionStorage')?.getItem(storageKeyOf(page))
  getWebStorage('sessionStorage')?.removeItem(storageKeyOf(page))
  return json ? JSON.parse(json) : undefined
}
