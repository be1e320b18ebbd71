import { siteStorage } from '../../platform/storage/siteStorage'
import type { Page } from './page'

const keyOf = ({ name }: { name: string }) => `zorvi.open${name}`

/**
 * The phone may stop the app while this page is open: with these props it comes back as it was, if whoever starts the
 * app asks for them. Returns the way to forget them. In this tab alone, and as JSON.
 */
export function keepProps<Props extends object>(page: Page<Props, void>, props: Props): () => void {
  siteStorage('sessionStorage')?.setItem(keyOf(page), JSON.stringify(props))
  return () => siteStorage('sessionStorage')?.removeItem(keyOf(page))
}

/** At the start: undefined when the page wasn't open. */
export function takeKeptProps<Props extends object>(page: Page<Props, void>): Props | undefined {
  const kept = siteStorage('sessionStorage')?.getItem(keyOf(page))
  siteStorage('sessionStorage')?.removeItem(keyOf(page))
  return kept ? JSON.parse(kept) : undefined
}
