import { makeObservable, observable, runInAction } from 'mobx'
import { ask } from '../../core/api/ask'
import type { Endpoint, EndpointRequest } from '../../core/api/endpoint'
import type { SseEvent } from '../../core/api/stream/SseTransformer'
import { isRejectedByBackend, type StreamListener, StreamRequest } from '../../core/api/stream/StreamRequest'
import { eventBus } from '../../core/EventBus'
import { InsufficientCreditsEvent } from '../../core/events/InsufficientCreditsEvent'
import { isOnline, NetworkStatusEvent } from '../../core/events/NetworkStatusEvent'
import { coercedText, parseJsonObject, type Shape } from '../../core/json/Codec'
import { session } from '../../core/Session'
import { type ProcessList, taskSearchType } from '../../model/task/ProcessList'
import { getTaskHistory, resumeTaskStream, sendTaskMessage } from '../../model/task/taskCalls'
import { appLifecycle } from '../../platform/lifecycle/appLifecycle'
import { stepsFromHistory } from './stepsFromHistory'
import { TaskSteps } from './TaskSteps'
import { type StreamOwner, TaskStream } from './TaskStream'

type Phase =
  | 'idle'
  | 'loading'
  /** Cut off; it goes on by itself. */
  | 'waiting'
  | 'loaded'
  /** The back end has nothing to tell; the user may ask again. */
  | 'failed'

/** Of a task that is finished, though the list of tasks may not say so yet. */
const finishedStatus = 3

/** In milliseconds. */
const secondMs = 1000
/** After so long without a word, a phone that was put away has probably lost its connections. */
const resumeSilenceTimeout = 15 * secondMs

const controllers = new Map<string, TaskProcessExpandController>()

/**
 * Follows the assistant's work on one task, and lets nothing get lost when the network does. The work is told in a
 * stream that is resumed and, whenever the assistant asks for a go-ahead, also in the answer to that. They run side by
 * side and write into one list of steps; the work is done when all of them have ended.
 */
export class TaskProcessExpandController implements StreamOwner {
  /** The task's own. It follows on while the user looks at something else. */
  static of({ task_id, conversation_id }: ProcessList): TaskProcessExpandController {
    const tag = `${task_id}_${conversation_id}`
    const controller = controllers.get(tag) ?? new TaskProcessExpandController()
    controllers.set(tag, controller)
    return controller
  }

  readonly steps = new TaskSteps()
  phase: Phase = 'idle'
  isWatched = false
  streams: TaskStream[] = []

  private task: ProcessList = {}
  private isFinished = false
  private hasReceivedEnd = false
  /** In place of the streams, what the back end has kept of the finished work is read. */
  private isHistoryReplay = false
  private restartTimer: ReturnType<typeof setTimeout> | undefined
  private unsubscribers: (() => void)[] = []

  constructor() {
    makeObservable(this, { phase: observable })
  }

  /** Begins to follow the task, unless that is under way or done. */
  initTask(task: ProcessList, isFinished: boolean): void {
    this.task = task
    this.isFinished = isFinished
    if (this.phase === 'loaded' && this.steps.items.length > 0 && !this.isMissingEnd) return
    if (this.unsubscribers.length === 0) {
      this.unsubscribers = [
        // Without a network, whatever still arrives was under way already.
        eventBus.on(NetworkStatusEvent, ({ results }) =>
          this.reconnectSilentStreams(isOnline(results) ? secondMs : 0),
        ),
        appLifecycle.observe(
          (state) => state === 'resumed' && this.reconnectSilentStreams(resumeSilenceTimeout),
        ),
      ]
    }
    if (this.isFinishedButStreaming && this.streams.some(({ isActive }) => isActive))
      this.restartUnlessEnded()
    else if (this.isFinishedButStreaming || this.streams.every(({ state }) => state === 'ended')) this.start()
    else for (const stream of this.streams) stream.restartIfStopped()
  }

  retry(): void {
    this.initTask(this.task, this.isFinished)
  }

  stop(): void {
    clearTimeout(this.restartTimer)
    for (const stream of this.streams) stream.close()
    for (const end of this.unsubscribers.splice(0)) end()
  }

  handleEvents(news: readonly SseEvent[]): void {
    if (this.isFinishedButStreaming) this.restartUnlessEnded()
    runInAction(() => {
      for (const event of news) {
        this.steps.handleEvent(event)
        if (event.event === 'go_button') this.sendGoAhead()
        if (event.event === 'final_session_state') this.hasReceivedEnd = true
        if (event.event === 'upgrade_membership') fireInsufficientCredits(event.data)
      }
    })
  }

  onStreamStateChange(changed: TaskStream): void {
    const states = new Set(this.streams.map(({ state }) => state))
    if (states.has('waiting') && this.task.status === finishedStatus) this.isFinished = true
    if (states.has('open')) this.setPhase('loading')
    else if (states.has('waiting') && this.isFinishedButStreaming) this.start()
    else if (states.has('waiting')) this.setPhase('waiting')
    else if (states.has('resting')) this.setPhase('idle')
    else if (this.isMissingEnd) this.start()
    else this.finish(changed.state === 'ended' ? 'loaded' : 'failed')
  }

  /** The task is finished, but its streams have not ended. */
  private get isFinishedButStreaming(): boolean {
    return this.isFinished && !this.isHistoryReplay
  }

  /** As when the app was started in the middle of it: what was told before and asked for then may never come. */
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
        : streamRequest(resumeTaskStream, { conversation_id }),
    )
    this.streams = [stream]
    this.setPhase('loading')
    stream.open()
  }

  private reconnectSilentStreams(silence: number): void {
    for (const stream of this.streams) stream.reconnectIfSilent(silence)
  }

  /** Once the task is finished its streams should end, too. One that has died without a word won't. */
  private restartUnlessEnded(): void {
    clearTimeout(this.restartTimer)
    this.restartTimer = setTimeout(() => this.start(), 5 * secondMs)
  }

  private loadHistory({ onError, onEnd }: StreamListener): () => void {
    let isAwaited = true
    const { conversation_id = '' } = this.task
    void ask(getTaskHistory, { conversation_id }).then(({ data, status }) => {
      if (!isAwaited) return
      if (!data) return onError({ isRefused: status === 200 || isRejectedByBackend(status) })
      const kept = stepsFromHistory(data.messages)
      if (kept.length > 0) this.steps.replaceSteps(kept)
      onEnd()
    })
    return () => {
      isAwaited = false
    }
  }

  /** The assistant asks whether to go on, and the user wants it to: that is why it was asked. */
  private sendGoAhead(): void {
    const { conversation_id = '' } = this.task
    const question = {
      messages: [{ id: '', role: 'user', type: 'text', content: 'execute now' }],
      docs: [],
      conversation_id,
      mode: taskSearchType(this.task),
      is_doc_changed: false,
      is_cooperation: false,
      cooperation_comment_ids: [],
      debug: false,
      from_button: true,
      mask_images: {},
    }
    const answer = new TaskStream(this, streamRequest(sendTaskMessage, question), true)
    this.streams.push(answer)
    answer.openAfter(300)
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
  <Asked extends Shape>(call: Endpoint<Asked>, question: EndpointRequest<Asked>) =>
  (listener: StreamListener) => {
    const request = new StreamRequest()
    void request.sendRequest(call, question, listener)
    return () => request.cancel()
  }

function fireInsufficientCredits(data: string): void {
  const estimate = coercedText.read(parseJsonObject(data)?.estimated_credits)
  setTimeout(() => eventBus.fire(new InsufficientCreditsEvent('work', estimate)), secondMs)
}

session.onSignOut(() => {
  for (const controller of controllers.values()) controller.stop()
  controllers.clear()
})
