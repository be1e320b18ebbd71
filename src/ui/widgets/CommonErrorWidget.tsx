import { Component, type ReactNode } from 'react'
import { Global } from '../../core/environment/Global'
import { S } from '../../l10n/S'
import styles from './CommonErrorWidget.module.css'
import { StartAnew } from './StartAnew'

/** How the browser and the build call it when the code or the style of a page did not arrive. */
const isMissing = ({ message }: Error) => /dynamically imported module|preload CSS/.test(message)

interface State {
  error?: Error
}

/**
 * A part of the screen that fails is left out; a development build shows why in its place. What could not be fetched
 * can be tried again.
 */
export class CommonErrorWidget extends Component<{ children: ReactNode }, State> {
  override state: State = {}

  static getDerivedStateFromError(error: unknown): State {
    return { error: error instanceof Error ? error : new Error(String(error)) }
  }

  override render() {
    const { error } = this.state
    if (!error) return this.props.children
    if (isMissing(error))
      return <StartAnew text={S.current.networkConnectionLost} buttonText={S.current.retry} />
    return Global.isDebug ? <pre className={styles.report}>{error.stack}</pre> : null
  }
}
