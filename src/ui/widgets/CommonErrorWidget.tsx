import { Component, type ReactNode } from 'react'
import { Global } from '../../core/environment/Global'
import styles from './CommonErrorWidget.module.css'

interface State {
  error?: Error
}

/** A part of the screen that fails is left out; a development build shows why in its place. */
export class CommonErrorWidget extends Component<{ children: ReactNode }, State> {
  override state: State = {}

  static getDerivedStateFromError(error: unknown): State {
    return { error: error instanceof Error ? error : new Error(String(error)) }
  }

  override render() {
    const { error } = this.state
    if (!error) return this.props.children
    return Global.isDebug ? <pre className={styles.report}>{error.stack}</pre> : null
  }
}
