import { makeObservable, observable, runInAction } from 'mobx'
import { ask } from '../../core/api/ask'
import type { SseEvent } from '../../core/api/stream/SseTransformer'
import { isRefusal, StreamRequest } from '../../core/api/stream/StreamRequest'
import { eventBus } from '../../core/EventBus'
import { InsufficientCreditsEvent } from '../../core/events/InsufficientCreditsEvent'
import { NetworkStatusEvent } from '../../core/events/NetworkStatusEvent'
import { anyAsText, objectIn } from '../../core/json/Codec'
import { session } from '../../core/Session'
import { modeCodeOf, type ProcessList } from '../../model/task/ProcessList'
import { chatStream, getDialogue, resumeStream } from '../../model/task/taskCalls'
import { appLifecycle } from '../../platform/lifecycle/appLifecycle'
import { replayHistory } from './replayHistory'
import { TaskSteps } from './TaskSteps'

type Phase =
  | 'idle'
  | 'loading'
  /** Cut off; it goes on by itself. */
  | 'waiting'
  | 'loaded'
  /** The back end has nothing to tell; the user may ask again. */
  | 'failed'

/** In milliseconds. */
const second = 1000
const patience = 3
const longWait = 15 * second
/** After so long without a word, a phone that was put away has probably lost its connections. */
const suspicious = 15 * second
/** After so long, the stream may be dead though the phone has a network. To ask again costs little. */
const longSilence = 30 * second

/** Browsers open six connections to a back end at most, and the rest of the app needs some. */
const mostAtOnce = 4
/** Of more tasks that the user has open, each is followed for so long, and then the next. */
const turn = 5 * second

const controllers = new Map<string, TaskProcessExpandController>()

/** Follows the assistant's work on one task, live or as it was, and lets nothing get lost when the network does. */
export class TaskProcessExpandController {
  /** The task's own. It follows on while the user looks at something else. */
  static of({ task_id, conversation_id }: ProcessList): TaskProcessExpandController {
    const tag = `${task_id}_${conversation_id}`
    const controller = controllers.get(tag) ?? new TaskProcessExpandController()
    controllers.set(tag, controller)
    return controller
  }

  readonly steps = new TaskSteps()
  phase: Phase = 'idle'
  /** The user has it open. */
  isWatched = false

  private task: ProcessList = {}
  private isFinished = false
  /** The number of the newest event known: what comes again is skipped. */
  private lastEvent = 0
  private heardAt = 0
  private openedAt = 0
  /** Since something new arrived. */
  private failures = 0
  private stream: StreamRequest | undefined
  /** The go-ahead that is being given. Its answer takes the place of the stream that asked for it. */
  private goAhead: StreamRequest | undefined
  private timer: ReturnType<typeof setTimeout> | undefined
  private endings: (() => void)[] = []

  constructor() {
    makeObservable(this, { phase: observable })
  }

  /** Begins to follow the task, unless that is under way or done. */
  initTask(task: ProcessList, isFinished: boolean): void {
    this.task = task
    this.isFinished = isFinished
    if (isFinished && this.phase === 'loading') {
      // Its stream should end now. One that has died without a word won't.
      clearTimeout(this.timer)
      this.timer = setTimeout(() => this.load(), 5 * second)
    }
    if (this.isUnderWay || (this.phase === 'loaded' && this.steps.items.length > 0)) return
    this.failures = 0
    this.endings = [
      eventBus.on(NetworkStatusEvent, () => this.loadAgain()),
      appLifecycle.observe((state) => {
        if (state === 'resumed' && Date.now() - this.heardAt > suspicious) this.loadAgain()
      }),
    ]
    this.load()
  }

  tryAgain(): void {
    this.initTask(this.task, this.isFinished)
  }

  stop(): void {
    clearTimeout(this.timer)
    this.stream?.cancel()
    this.goAhead?.cancel()
    this.stream = undefined
    this.goAhead = undefined
    for (const end of this.endings.splice(0)) end()
  }

  private get isUnderWay(): boolean {
    return this.phase === 'loading' || this.phase === 'waiting'
  }

  private loadAgain(): void {
    if (this.isUnderWay) this.load()
  }

  private load(): void {
    clearTimeout(this.timer)
    this.stream?.cancel()
    this.stream = undefined
    if (this.phase !== 'waiting') this.enter('loading')
    if (this.isFinished) void this.loadDialogue()
    else this.resume()
  }

  private async loadDialogue(): Promise<void> {
    const { answer, status } = await ask(getDialogue, { conversation_id: this.task.conversation_id ?? '' })
    if (!this.isUnderWay) return
    if (!answer) return this.retry(status === 200 || isRefusal(status))
    this.steps.replace(replayHistory(answer.messages))
    this.finish('loaded')
  }

  private resume(): void {
    const others = [...controllers.values()].filter((other) => other.stream && other !== this)
    if (others.length >= mostAtOnce) {
      const idle = others.filter(({ goAhead }) => !goAhead)
      const longest = idle.sort((one, other) => one.openedAt - other.openedAt)[0]
      const unwatched = idle.find(({ isWatched }) => !isWatched)
      if (unwatched) unwatched.rest()
      else if (longest) longest.waitForTurn()
      else {
        this.waitForTurn()
        return
      }
    }
    const stream = new StreamRequest()
    this.stream = stream
    this.openedAt = Date.now()
    this.watchSilence()
    void stream.sendRequest(
      resumeStream,
      { conversation_id: this.task.conversation_id ?? '' },
      {
        onEvents: (events) => this.take(events),
        onBroken: ({ isRefused }) => this.retry(isRefused),
        onEnded: () => this.end(stream),
      },
    )
  }

  private take(events: readonly SseEvent[]): void {
    this.heardAt = Date.now()
    this.watchSilence()
    runInAction(() => {
      this.phase = 'loading'
      for (const event of events) {
        const number = Number(event.id || Number.NaN)
        if (number <= this.lastEvent) continue
        this.lastEvent = number || this.lastEvent
        this.failures = 0
        this.steps.take(event)
        if (event.event === 'go_button') this.giveGoAhead()
        if (event.event === 'upgrade_membership') offerCredits(event.data)
      }
    })
  }

  /** The assistant asks whether to go on, and the user wants it to: that is why it was asked. */
  private giveGoAhead(): void {
    const request = new StreamRequest()
    this.goAhead = request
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
    setTimeout(() => {
      if (this.goAhead !== request) return
      void request.sendRequest(chatStream, question, {
        onEvents: (events) => {
          if (this.goAhead === request) {
            this.stream?.cancel()
            this.stream = request
            this.goAhead = undefined
          }
          this.take(events)
        },
        onBroken: ({ isRefused }) => {
          if (this.goAhead !== request) return this.retry(isRefused)
          this.failures++
          if (isRefused && this.failures > patience) return this.end(request, 'failed')
          setTimeout(() => this.goAhead === request && this.giveGoAhead(), this.pause)
        },
        onEnded: () => this.end(request),
      })
    }, 300)
  }

  private end(request: StreamRequest, phase: 'loaded' | 'failed' = 'loaded'): void {
    if (this.stream === request) this.stream = undefined
    if (this.goAhead === request) this.goAhead = undefined
    if (!this.stream && !this.goAhead && this.phase !== 'waiting') this.finish(phase)
  }

  /** Soon at first. Then at leisure, unless the back end itself has said no. */
  private retry(isRefused: boolean): void {
    this.stream = undefined
    this.failures++
    if (isRefused && this.failures > patience) {
      this.finish('failed')
      return
    }
    this.enter('waiting')
    clearTimeout(this.timer)
    this.timer = setTimeout(() => this.load(), this.pause)
  }

  private get pause(): number {
    return this.failures <= patience ? this.failures * second : longWait
  }

  private watchSilence(): void {
    clearTimeout(this.timer)
    // While a go-ahead is on its way, the stream that asked for it has nothing to say.
    this.timer = setTimeout(() => (this.goAhead ? this.watchSilence() : this.load()), longSilence)
  }

  private waitForTurn(): void {
    this.stream?.cancel()
    this.stream = undefined
    clearTimeout(this.timer)
    this.timer = setTimeout(() => this.load(), turn)
  }

  /** Until the user opens it again. */
  private rest(): void {
    this.stop()
    this.enter('idle')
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

function offerCredits(data: string): void {
  const estimate = anyAsText.read(objectIn(data)?.estimated_credits)
  setTimeout(() => eventBus.fire(new InsufficientCreditsEvent('work', estimate)), second)
}

session.onRelease(() => {
  for (const controller of controllers.values()) controller.stop()
  controllers.clear()
})
