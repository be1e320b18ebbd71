import { makeObservable, observable, runInAction } from 'mobx'
import { ask } from '../../core/api/ask'
import type { Call, Question } from '../../core/api/call'
import type { SseEvent } from '../../core/api/stream/SseTransformer'
import { isRefusal, type StreamListener, StreamRequest } from '../../core/api/stream/StreamRequest'
import { eventBus } from '../../core/EventBus'
import { InsufficientCreditsEvent } from '../../core/events/InsufficientCreditsEvent'
import { isOnline, NetworkStatusEvent } from '../../core/events/NetworkStatusEvent'
import { anyAsText, objectIn, type Shape } from '../../core/json/Codec'
import { session } from '../../core/Session'
import { modeCodeOf, type ProcessList } from '../../model/task/ProcessList'
import { chatStream, getDialogue, resumeStream } from '../../model/task/taskCalls'
import { appLifecycle } from '../../platform/lifecycle/appLifecycle'
import { replayHistory } from './replayHistory'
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
const second = 1000
/** After so long without a word, a phone that was put away has probably lost its connections. */
const suspicious = 15 * second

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
  private isEndTold = false
  /** In place of the streams, what the back end has kept of the finished work is read. */
  private isReplay = false
  private timer: ReturnType<typeof setTimeout> | undefined
  private endings: (() => void)[] = []

  constructor() {
    makeObservable(this, { phase: observable })
  }

  /** Begins to follow the task, unless that is under way or done. */
  initTask(task: ProcessList, isFinished: boolean): void {
    this.task = task
    this.isFinished = isFinished
    if (this.phase === 'loaded' && this.steps.items.length > 0 && !this.isCutShort) return
    if (this.endings.length === 0) {
      this.endings = [
        // Without a network, whatever still arrives was under way already.
        eventBus.on(NetworkStatusEvent, ({ results }) => this.doubtAll(isOnline(results) ? second : 0)),
        appLifecycle.observe((state) => state === 'resumed' && this.doubtAll(suspicious)),
      ]
    }
    if (this.isOutlived && this.streams.some(({ isUnderWay }) => isUnderWay)) this.awaitEnd()
    else if (this.isOutlived || this.streams.every(({ state }) => state === 'ended')) this.begin()
    else for (const stream of this.streams) stream.wake()
  }

  tryAgain(): void {
    this.initTask(this.task, this.isFinished)
  }

  stop(): void {
    clearTimeout(this.timer)
    for (const stream of this.streams) stream.close()
    for (const end of this.endings.splice(0)) end()
  }

  take(news: readonly SseEvent[]): void {
    if (this.isOutlived) this.awaitEnd()
    runInAction(() => {
      for (const event of news) {
        this.steps.take(event)
        if (event.event === 'go_button') this.giveGoAhead()
        if (event.event === 'final_session_state') this.isEndTold = true
        if (event.event === 'upgrade_membership') offerCredits(event.data)
      }
    })
  }

  onChange(changed: TaskStream): void {
    const states = new Set(this.streams.map(({ state }) => state))
    if (states.has('waiting') && this.task.status === finishedStatus) this.isFinished = true
    if (states.has('open')) this.enter('loading')
    else if (states.has('waiting') && this.isOutlived) this.begin()
    else if (states.has('waiting')) this.enter('waiting')
    else if (states.has('resting')) this.enter('idle')
    else if (this.isCutShort) this.begin()
    else this.finish(changed.state === 'ended' ? 'loaded' : 'failed')
  }

  /** The task is finished, but its streams have not ended. */
  private get isOutlived(): boolean {
    return this.isFinished && !this.isReplay
  }

  /** As when the app was started in the middle of it: what was told before and asked for then may never come. */
  private get isCutShort(): boolean {
    return this.isOutlived && !this.isEndTold
  }

  private begin(): void {
    clearTimeout(this.timer)
    for (const stream of this.streams) stream.close()
    this.isReplay = this.isFinished
    const { conversation_id = '' } = this.task
    const stream = new TaskStream(
      this,
      this.isReplay ? (listener) => this.replay(listener) : telling(resumeStream, { conversation_id }),
    )
    this.streams = [stream]
    this.enter('loading')
    stream.open()
  }

  private doubtAll(silence: number): void {
    for (const stream of this.streams) stream.doubt(silence)
  }

  /** Once the task is finished its streams should end, too. One that has died without a word won't. */
  private awaitEnd(): void {
    clearTimeout(this.timer)
    this.timer = setTimeout(() => this.begin(), 5 * second)
  }

  private replay({ onBroken, onEnded }: StreamListener): () => void {
    let isAwaited = true
    const { conversation_id = '' } = this.task
    void ask(getDialogue, { conversation_id }).then(({ answer, status }) => {
      if (!isAwaited) return
      if (!answer) return onBroken({ isRefused: status === 200 || isRefusal(status) })
      const kept = replayHistory(answer.messages)
      if (kept.length > 0) this.steps.replace(kept)
      onEnded()
    })
    return () => {
      isAwaited = false
    }
  }

  /** The assistant asks whether to go on, and the user wants it to: that is why it was asked. */
  private giveGoAhead(): void {
    const { conversation_id = '' } = this.task
    const question = {
      messages: [{ id: '', role: 'user', type: 'text', content: 'execute now' }],
      docs: [],
      conversation_id,
      mode: modeCodeOf(this.task),
      is_doc_changed: false,
      is_cooperation: false,
      cooperation_comment_ids: [],
      debug: false,
      from_button: true,
      mask_images: {},
    }
    const answer = new TaskStream(this, telling(chatStream, question), true)
    this.streams.push(answer)
    answer.openIn(300)
  }

  private finish(phase: 'loaded' | 'failed'): void {
    this.stop()
    this.steps.fallSilent()
    this.enter(phase)
  }

  private enter(phase: Phase): void {
    runInAction(() => {
      this.phase = phase
    })
  }
}

const telling =
  <Asked extends Shape>(call: Call<Asked>, question: Question<Asked>) =>
  (listener: StreamListener) => {
    const request = new StreamRequest()
    void request.sendRequest(call, question, listener)
    return () => request.cancel()
  }

function offerCredits(data: string): void {
  const estimate = anyAsText.read(objectIn(data)?.estimated_credits)
  setTimeout(() => eventBus.fire(new InsufficientCreditsEvent('work', estimate)), second)
}

session.onRelease(() => {
  for (const controller of controllers.values()) controller.stop()
  controllers.clear()
})
