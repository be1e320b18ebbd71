import { getWebStorage } from '../../platform/storage/getWebStorage'
import type { Page } from './page'

const storageKeyOf = ({ name }: { name: string }) => `zorvi.open${name}`

/**
 * The phone may stop the app while this page is open: with these props it comes back as it was, if whoever starts the
 * app asks for them. Returns the way to forget them. In this tab alone, and as JSON.
 */
export function persistProps<Props extends object>(page: Page<Props, void>, props: Props): () => void {
  getWebStorage('sessionStorage')?.setItem(storageKeyOf(page), JSON.stringify(props))
  return () => getWebStorage('sessionStorage')?.removeItem(storageKeyOf(page))
}

/** At the start: undefined when the page wasn't open. */
export function takePersistedProps<Props extends object>(page: Page<Props, void>): Props | undefined {
  const kept = getWebStorage('sessionStorage')?.getItem(storageKeyOf(page))
  getWebStorage('sessionStorage')?.removeItem(storageKeyOf(page))
  return kept ? JSON.parse(kept) : undefined
}
