import type { MouseEvent, ReactNode } from 'react'
import { openWebPage } from '../../media/web/openWebPage'
import styles from './WebLink.module.css'

interface Props {
  href: string
  title?: string
  children: ReactNode
}

const allowedProtocols = ['http:', 'https:', 'mailto:', 'tel:']

/** A link that somebody has written into a text. One that could do more than open a page or call is only its text. */
export function WebLink({ href, title, children }: Props) {
  const address = URL.canParse(href) ? new URL(href) : undefined
  if (!address || !allowedProtocols.includes(address.protocol)) return children

  const open = (event: MouseEvent) => {
    event.stopPropagation()
    if (!address.protocol.startsWith('http')) return
    event.preventDefault()
    openWebPage({ url: address.href, title })
  }
  return (
    <a className={styles.link} href={address.href} rel="noreferrer" draggable={false} onClick={open}>
      {children}
    </a>
  )
}
