/*
 * Lays a draggable debug button over the app's content if the environment turns debugging on and a
 * handler is given. In every other case the content passes through without a wrapper.
 */
import type { ReactNode } from 'react'
import { FloatingDragContainer } from './FloatingDragContainer'
import { FloatingDragWidget } from './FloatingDragWidget'
import styles from './GlobalFloatingWrapper.module.css'

interface Props {
  /** Opens the developer page. In development builds, this adds a floating button for it. */
  openDebugPage?: (() => void) | undefined
  children: ReactNode
}

export function GlobalFloatingWrapper({ openDebugPage, children }: Props) {
  // Environment values are strings, so only the exact text `true` counts; `1` or an unset variable
  // returns the bare children.
  if (import.meta.env.VITE_DEBUG !== 'true' || !openDebugPage) return children
  const button = (
    <FloatingDragWidget onTap={openDebugPage} label="Debug">
      <svg className={styles.bug} viewBox="0 0 24 24" aria-hidden>
        <path d="M8 9.5a4 4 0 0 1 8 0V15a4 4 0 0 1-8 0zM9 6 7.5 4M15 6l1.5-2M8 12H4M8 16l-3.5 2M8 8.5 4.5 6.5M16 12h4M16 16l3.5 2M16 8.5l3.5-2M12 10v6" />
      </svg>
    </FloatingDragWidget>
  )
  return <FloatingDragContainer floatingWidgets={button}>{children}</FloatingDragContainer>
}
