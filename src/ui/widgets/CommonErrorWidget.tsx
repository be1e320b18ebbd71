import { reaction } from 'mobx'
import { Component, type ReactNode, useEffect } from 'react'
import { Global } from '../../core/environment/Global'
import { navigator, type RouteEntry } from '../../core/navigator/Navigator'
import { S } from '../../l10n/S'
import { updateServiceWorker } from '../../platform/serviceWorker/updateServiceWorker'
import { useRetryWhenOnline } from '../screen/useRetryWhenOnline'
import styles from './CommonErrorWidget.module.css'
import { ReloadPrompt } from './ReloadPrompt'

/** Error messages of browsers and of Vite when a lazy-loaded script or stylesheet can't be fetched. */
const isChunkLoadError = ({ message }: Error) =>
  /dynamically imported module|module script|preload CSS/.test(message)

interface Props {
  children: ReactNode
  /** The model that the children show, such as a message. When it changes or is replaced, they're rendered again. */
  resetKey?: unknown
  /** Loads missing code again, before the children are rendered again. */
  onRetry?: () => void
  /** Shown after an error, because the children's own back button is missing then. */
  backButton?: ReactNode
}

interface State {
  error?: Error | undefined
}

/**
 * Error boundary that hides only the children that failed, or shows the stack trace in development builds. If code
 * couldn't be fetched, it shows a retry button.
 */
export class CommonErrorWidget extends Component<Props, State> {
  override state: State = {}
  /** The page on which the user tapped "Retry", until that attempt fails. */
  private retriedOnPage: RouteEntry | undefined

  static getDerivedStateFromError(error: unknown): State {
    return { error: error instanceof Error ? error : new Error(String(error)) }
  }

  override componentDidCatch(error: Error) {
    if (this.retriedOnPage && isChunkLoadError(error)) void this.reloadIfServerReachable(this.retriedOnPage)
    this.retriedOnPage = undefined
  }

  override componentDidUpdate(previousProps: Props, { error }: State) {
    if (error && previousProps.resetKey !== this.props.resetKey) this.retry()
  }

  override render() {
    const { error } = this.state
    if (!error) return this.props.children
    const { resetKey, onRetry, backButton } = this.props
    return (
      <>
        {isChunkLoadError(error) && onRetry ? (
          <ChunkLoadFailure onRetry={this.retry} onTap={this.handleRetryTap} />
        ) : (
          <>
            <ResetOnChange content={resetKey} onChange={this.retry} />
            {Global.isDebug && <pre className={styles.report}>{error.stack}</pre>}
          </>
        )}
        {backButton}
      </>
    )
  }

  private readonly retry = () => {
    this.props.onRetry?.()
    this.setState({ error: undefined })
  }

  private readonly handleRetryTap = () => {
    this.retriedOnPage = navigator.top
    this.retry()
  }

  /**
   * Reloads the app after a failed retry. If the server is up, the code belongs to an old deployment, or the browser
   * has cached the failed import, as Chromium 150 does.
   */
  private async reloadIfServerReachable(retriedOnPage: RouteEntry): Promise<void> {
    const isServerUp = await fetch('/', { method: 'HEAD', cache: 'no-store' }).then(
      ({ status }) => status < 500,
      () => false,
    )
    if (!isServerUp) return
    await updateServiceWorker().catch(() => {})
    // Don't reload if the code has loaded by now, or if the user is on another page or getting a call.
    if (this.state.error && navigator.top === retriedOnPage) location.reload()
  }
}

/** Calls `onChange` when any field of `content` changes, because a failed render doesn't tell which ones it needs. */
function ResetOnChange({ content, onChange }: { content: unknown; onChange: () => void }) {
  useEffect(() => reaction(() => fieldValues(content), onChange), [content, onChange])
  return null
}

function fieldValues(content: unknown): unknown[] {
  const fields: unknown[] = []
  if (typeof content !== 'object') return fields
  for (const name in content) fields.push(content[name as keyof typeof content])
  return fields
}

function ChunkLoadFailure({ onRetry, onTap }: { onRetry: () => void; onTap: () => void }) {
  useRetryWhenOnline(onRetry)
  return <ReloadPrompt text={S.current.networkConnectionLost} buttonText={S.current.retry} onTap={onTap} />
}
