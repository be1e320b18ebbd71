import { type ReactNode, useEffect, useState } from 'react'
import styles from './AsyncContent.module.css'
import { LoadFailure } from './LoadFailure'
import { Spinner } from './Spinner'

interface Props {
  isLoaded: boolean
  /** Called on mount even if `isLoaded`, to refresh the content. Must not reject: `isLoaded` tells if it worked. */
  load: () => Promise<unknown>
  children: ReactNode
}

/** Shows a spinner until the content is loaded, or a retry button if loading fails. */
export function AsyncContent({ isLoaded, load, children }: Props) {
  const [isSettled, setSettled] = useState(false)
  const loadContent = async () => {
    setSettled(false)
    await load()
    setSettled(true)
  }
  // biome-ignore lint/correctness/useExhaustiveDependencies: load once per mount
  useEffect(() => void loadContent(), [])
  if (isLoaded) return children
  return (
    <div className={styles.place}>
      {isSettled ? <LoadFailure onRetry={() => void loadContent()} /> : <Spinner size={28} />}
    </div>
  )
}
