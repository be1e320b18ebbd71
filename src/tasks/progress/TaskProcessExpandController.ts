import { makeObservable, observable, runInAction } from 'mobx'
import { ask } from '../../core/api/ask'
import type { Endpoint, EndpointRequest } from '../../core/api/endpoint'
import type { SseEvent } from '../../core/api/stream/SseTransformer'
import { isRejectedByBackend, type StreamListener, StreamRequest } from '../../core/api/stream/StreamRequest'
import { eventBus } from '../../core/EventBus'
import { InsufficientCreditsEvent } from '../../core/events/InsufficientCreditsEvent'
import { isOnline, NetworkStatusEvent } from '../../core/events/NetworkStatusEvent'
import { coercedText, parseJsonObject, type Shape } from '../../core/json/Codec'
import { sessionLifecycle } from '../../core/SessionLifecycle'
import { getTaskType, type ProcessList } from '../../model/task/ProcessList'
import { getFinishedTaskSteps, sendTaskMessage, streamTaskProgress } from '../../model/task/taskEndpoints'
import { appLifecycle } from '../../platform/lifecycle/appLifecycle'
import { stepsFromHistory } from './stepsFromHistory'
import { TaskSteps } from './TaskSteps'
import { type StreamOwner, TaskStream } from './TaskStream'

type Phase =
  | 'idle'
  | 'loading'
  /** Disconnected. Reconnects automatically. */
  | 'waiting'
  | 'loaded'
  /** Rejected by the back end. The user can retry. */
  | 'failed'

/** `status` of a finished task, which the list of tasks may still contain. */
const finishedStatus = 3

const secondMs = 1000
/** When the app returns from the background, streams that have been silent for this long are probably dead. */
const resumeSilenceTimeout = 15 * secondMs

const controllers = new Map<string, TaskProcessExpandController>()

/**
 * Streams the assistant's work on a task, and reconnects without losing events. Whenever the assistant asks whether to
 * continue, confirming this opens another stream. All streams run in parallel and add to one list of steps. The task is
 * done when all of them have ended.
 */
export class TaskProcessExpandController implements StreamOwner {
  /** Returns the controller of a task. Keeps streaming while the user is elsewhere in the app. */
  static of({ task_id, conversation_id }: ProcessList): TaskProcessExpandController {
    const key = `${task_id}_${conversation_id}`
    const controller = controllers.get(key) ?? new TaskProcessExpandController()
    controllers.set(key, controller)
    return controller
  }

  readonly steps = new TaskSteps()
  phase: Phase = 'idle'
  isWatched = false
  streams: TaskStream[] = []

  private task: ProcessList = {}
  private isFinished = false
  private hasReceivedEnd = false
  /** True if the steps of a finished task are loaded from its history instead of being streamed. */
  private isHistoryReplay = false
  private restartTimer: ReturnType<typeof setTimeout> | undefined
  private unsubscribers: (() => void)[] = []

  constructor() {
    makeObservable(this, { phase: observable })
  }

  /** Starts streaming, unless the task is already being streamed or complete. */
  initTask(task: ProcessList, isFinished: boolean): void {
    this.task = task
    this.isFinished = isFinished
    const isComplete = this.phase === 'loaded' && this.steps.items.length > 0 && !this.isMissingEnd
    if (isComplete) return
    if (this.unsubscribers.length === 0) {
      this.unsubscribers = [
        // When the connection is lost, also reconnect streams that have just received events. Those events were already
        // on their way.
        eventBus.on(NetworkStatusEvent, ({ results }) =>
          this.reconnectSilentStreams(isOnline(results) ? secondMs : 0),
        ),
        appLifecycle.observe(
          (state) => state === 'resumed' && this.reconnectSilentStreams(resumeSilenceTimeout),
        ),
      ]
    }
    const hasActiveStream = this.streams.some(({ isActive }) => isActive)
    const haveAllEnded = this.streams.every(({ state }) => state === 'ended')
    if (this.isFinishedButStreaming && hasActiveStream) this.restartUnlessEnded()
    else if (this.isFinishedButStreaming || haveAllEnded) this.start()
    else for (const stream of this.streams) stream.restartIfStopped()
  }

  retry(): void {
    this.initTask(this.task, this.isFinished)
  }

  stop(): void {
    clearTimeout(this.restartTimer)
    for (const stream of this.streams) stream.close()
    for (const unsubscribe of this.unsubscribers.splice(0)) unsubscribe()
  }

  handleEvents(events: readonly SseEvent[]): void {
    if (this.isFinishedButStreaming) this.restartUnlessEnded()
    runInAction(() => {
      for (const event of events) {
        this.steps.handleEvent(event)
        if (event.event === 'go_button') this.sendConfirmation()
        if (event.event === 'final_session_state') this.hasReceivedEnd = true
        if (event.event === 'upgrade_membership') fireInsufficientCredits(event.data)
      }
    })
  }

  /**
   * Derives the phase from the states of all streams. If the task is finished, but a stream was interrupted or ended
   * too early, loads the history instead.
   */
  onStreamStateChange(changedStream: TaskStream): void {
    const states = new Set(this.streams.map(({ state }) => state))
    if (states.has('waiting') && this.task.status === finishedStatus) this.isFinished = true
    if (states.has('open')) this.setPhase('loading')
    else if (states.has('waiting') && this.isFinishedButStreaming) this.start()
    else if (states.has('waiting')) this.setPhase('waiting')
    else if (states.has('resting')) this.setPhase('idle')
    else if (this.isMissingEnd) this.start()
    else this.finish(changedStream.state === 'ended' ? 'loaded' : 'failed')
  }

  /** True if the task is finished, but its steps still come from streams. */
  private get isFinishedButStreaming(): boolean {
    return this.isFinished && !this.isHistoryReplay
  }

  /**
   * True if no stream has reported the end of a finished task. Some events may never arrive, for example if the app was
   * started in the middle of the task.
   */
  private get isMissingEnd(): boolean {
    return this.isFinishedButStreaming && !this.hasReceivedEnd
  }

  private start(): void {
    clearTimeout(this.restartTimer)
    for (const stream of this.streams) stream.close()
    this.isHistoryReplay = this.isFinished
    const { conversation_id = '' } = this.task
    const stream = new TaskStream(
      this,
      this.isHistoryReplay
        ? (listener) => this.loadHistory(listener)
        : streamRequest(streamTaskProgress, { conversation_id }),
    )
    this.streams = [stream]
    this.setPhase('loading')
    stream.open()
  }

  private reconnectSilentStreams(silenceMs: number): void {
    for (const stream of this.streams) stream.reconnectIfSilent(silenceMs)
  }

  /** When a task is finished, its streams should end soon. If one of them is dead, loads the history instead. */
  private restartUnlessEnded(): void {
    clearTimeout(this.restartTimer)
    this.restartTimer = setTimeout(() => this.start(), 5 * secondMs)
  }

  private loadHistory({ onError, onEnd }: StreamListener): () => void {
    let isCurrent = true
    const { conversation_id = '' } = this.task
    void ask(getFinishedTaskSteps, { conversation_id }).then(({ data, status }) => {
      if (!isCurrent) return
      const isInvalidResponse = !data && status === 200
      if (!data) return onError({ isRefused: isInvalidResponse || isRejectedByBackend(status) })
      const steps = stepsFromHistory(data.messages)
      if (steps.length > 0) this.steps.replaceSteps(steps)
      onEnd()
    })
    return () => {
      isCurrent = false
    }
  }

  /** Confirms that the assistant should continue. Doesn't ask the user, who has already requested the task. */
  private sendConfirmation(): void {
    const { conversation_id = '' } = this.task
    const request = {
      messages: [{ id: '', role: 'user', type: 'text', content: 'execute now' }],
      docs: [],
      conversation_id,
      mode: getTaskType(this.task),
      is_doc_changed: false,
      is_cooperation: false,
      cooperation_comment_ids: [],
      debug: false,
      from_button: true,
      mask_images: {},
    }
    const stream = new TaskStream(this, streamRequest(sendTaskMessage, request), true)
    this.streams.push(stream)
    stream.openAfter(300)
  }

  private finish(phase: 'loaded' | 'failed'): void {
    this.stop()
    this.steps.clearActivityText()
    this.setPhase(phase)
  }

  private setPhase(phase: Phase): void {
    runInAction(() => {
      this.phase = phase
    })
  }
}

const streamRequest =
  <RequestShape extends Shape>(endpoint: Endpoint<RequestShape>, body: EndpointRequest<RequestShape>) =>
  (listener: StreamListener) => {
    const request = new StreamRequest()
    void request.sendRequest(endpoint, body, listener)
    return () => request.cancel()
  }

function fireInsufficientCredits(data: string): void {
  const estimatedCredits = coercedText.read(parseJsonObject(data)?.estimated_credits)
  setTimeout(() => eventBus.fire(new InsufficientCreditsEvent('work', estimatedCredits)), secondMs)
}

sessionLifecycle.onSignOut(() => {
  for (const controller of controllers.values()) controller.stop()
  controllers.clear()
})
