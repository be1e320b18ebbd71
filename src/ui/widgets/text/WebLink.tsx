/*
 * Turns an address into an anchor that passes http and https addresses to `openUrl` and leaves
 * `mailto:` and `tel:` to the browser.
 */
import type { MouseEvent, ReactNode } from 'react'
import { openUrl } from '../../media/web/openUrl'
import styles from './WebLink.module.css'

interface Props {
  href: string
  title?: string
  children: ReactNode
}

const allowedProtocols = ['http:', 'https:', 'mailto:', 'tel:']

/** Link in a message. Shows only its text if the protocol isn't allowed, such as `javascript:`. */
export function WebLink({ href, title, children }: Props) {
  const url = URL.canParse(href) ? new URL(href) : undefined
  if (!url || !allowedProtocols.includes(url.protocol)) return children

  const open = (event: MouseEvent) => {
    event.stopPropagation()
    // Returning before `preventDefault` lets the browser follow `mailto:` and `tel:` itself. The
    // click has already been kept from handlers further out.
    if (!url.protocol.startsWith('http')) return
    event.preventDefault()
    openUrl({ url: url.href, title })
  }
  return (
    <a className={styles.link} href={url.href} rel="noreferrer" draggable={false} onClick={open}>
      {children}
    </a>
  )
}
