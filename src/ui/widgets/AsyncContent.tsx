import { type ReactNode, useEffect, useState } from 'react'
import styles from './AsyncContent.module.css'
import { LoadFailure } from './LoadFailure'
import { Spinner } from './Spinner'

interface Props {
  isLoaded: boolean
  /** Asks for it, also when it is known from before; settled when there is an answer, or none can be had. */
  load: () => Promise<unknown>
  children: ReactNode
}

/** Shows what a page is about as soon as it is known, and offers to try again when it can't be had. */
export function AsyncContent({ isLoaded, load, children }: Props) {
  const [isSettled, setSettled] = useState(false)
  const ask = async () => {
    setSettled(false)
    await load()
    setSettled(true)
  }
  // biome-ignore lint/correctness/useExhaustiveDependencies: once for each visit
  useEffect(() => void ask(), [])
  if (isLoaded) return children
  return (
    <div className={styles.place}>
      {isSettled ? <LoadFailure onRetry={() => void ask()} /> : <Spinner size={28} />}
    </div>
  )
}
