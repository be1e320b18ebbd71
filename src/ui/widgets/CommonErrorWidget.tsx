import { reaction } from 'mobx'
import { Component, type ReactNode, useEffect } from 'react'
import { Global } from '../../core/environment/Global'
import { navigator, type RouteEntry } from '../../core/navigator/Navigator'
import { S } from '../../l10n/S'
import { fetchNewVersion } from '../../platform/serviceWorker/fetchNewVersion'
import { useRetryWhenOnline } from '../screen/useRetryWhenOnline'
import styles from './CommonErrorWidget.module.css'
import { ReloadPrompt } from './ReloadPrompt'

/** How the browser and the build call it when the code or the style of a page did not arrive. */
const isChunkLoadError = ({ message }: Error) =>
  /dynamically imported module|module script|preload CSS/.test(message)

interface Props {
  children: ReactNode
  /** What the children show, such as a message: when it is another one, or says something else, they are tried again. */
  resetKey?: unknown
  /** To fetch once more what did not arrive; the children are drawn anew then. */
  onRetry?: () => void
  /** Takes the place of the way back that the children would have shown. */
  backButton?: ReactNode
}

interface State {
  error?: Error | undefined
}

/**
 * A part of the screen that fails is left out, and nothing around it; a development build shows why in its place. What
 * could not be fetched is tried again in its place.
 */
export class CommonErrorWidget extends Component<Props, State> {
  override state: State = {}
  /** Where somebody asked for what is missing, until that has failed again. */
  private retriedOnPage: RouteEntry | undefined

  static getDerivedStateFromError(error: unknown): State {
    return { error: error instanceof Error ? error : new Error(String(error)) }
  }

  override componentDidCatch(error: Error) {
    if (this.retriedOnPage && isChunkLoadError(error)) void this.reloadIfServerReachable(this.retriedOnPage)
    this.retriedOnPage = undefined
  }

  override componentDidUpdate(before: Props, { error }: State) {
    if (error && before.resetKey !== this.props.resetKey) this.retry()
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
   * For a tap in vain: where the server can be reached, a newer version has taken the place of that code, or the browser
   * keeps to its first failure, as Chromium 150 does.
   */
  private async reloadIfServerReachable(askedOn: RouteEntry): Promise<void> {
    const isAnswered = await fetch('/', { method: 'HEAD', cache: 'no-store' }).then(
      ({ status }) => status < 500,
      () => false,
    )
    if (!isAnswered) return
    await fetchNewVersion().catch(() => {})
    // It may have come meanwhile, and whoever has gone on, or is called, wants to stay there.
    if (this.state.error && navigator.top === askedOn) location.reload()
  }
}

/** Nobody knows what the failed view would have read. */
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
