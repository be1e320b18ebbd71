import { action, computed, makeObservable, observableShallow } from 'mobx'
import { ask } from '../../core/api/ask'
import { isAnswered } from '../../core/api/isAnswered'
import { getRtcUser } from '../../model/call/rtcCalls'
import { assistantRtcId, transcriberRtcIds } from '../../model/call/rtcUsers'
import { Member } from './Member'

interface Person {
  username?: string | undefined
  avatarUrl?: string | undefined
}

/** Between two questions for a name that can't be had. */
const pause = 5000

/** Who is in a call, the user included. */
export class Members {
  ownRtcUserId = 0
  private readonly members: Member[] = []
  private retry: ReturnType<typeof setTimeout> | undefined
  private isClosed = false

  constructor() {
    makeObservable<this, 'members'>(this, {
      members: observableShallow,
      list: computed,
      add: action,
      name: action,
      remove: action,
      showSpeaking: action,
    })
  }

  /** The assistant first, and in a larger round the user second. */
  get list(): Member[] {
    const assistant = this.find(assistantRtcId)
    const user = this.members.length > 2 ? this.find(this.ownRtcUserId) : undefined
    const others = this.members.filter((member) => member !== assistant && member !== user)
    const list = assistant ? [assistant, ...others] : others
    if (user) list.splice(1, 0, user)
    return list
  }

  find(rtcUserId: number): Member | undefined {
    return this.members.find((member) => member.rtcUserId === rtcUserId)
  }

  add(rtcUserId: number, person?: Person): void {
    if (transcriberRtcIds.includes(rtcUserId)) return
    if (!this.find(rtcUserId)) this.members.push(new Member(rtcUserId))
    if (person) this.name(rtcUserId, person)
  }

  /** Nothing happens when they have left by now. */
  name(rtcUserId: number, { username = '', avatarUrl = '' }: Person): void {
    const member = this.find(rtcUserId)
    if (member) Object.assign(member, { username, avatarUrl })
  }

  /** Asks who those are whose names aren't known; once more after a while when there is no answer. */
  fetchNames(): void {
    clearTimeout(this.retry)
    for (const { username, rtcUserId } of this.members) if (!username) void this.fetchName(rtcUserId)
  }

  /** The call is over: nobody needs their names any more. */
  close(): void {
    this.isClosed = true
    clearTimeout(this.retry)
  }

  remove(rtcUserId: number): void {
    const member = this.find(rtcUserId)
    if (member) this.members.splice(this.members.indexOf(member), 1)
  }

  /** The assistant has no microphone: it says by itself when it speaks. */
  showSpeaking(rtcUserIds: readonly number[]): void {
    for (const member of this.members) {
      if (member.rtcUserId !== assistantRtcId) member.isSpeaking = rtcUserIds.includes(member.rtcUserId)
    }
  }

  private async fetchName(rtcUserId: number): Promise<void> {
    const { answer, status } = await ask(getRtcUser, { rtc_user_id: String(rtcUserId) })
    const { username, avatar_url: avatarUrl } = answer?.user ?? {}
    if (answer?.status === 200) this.name(rtcUserId, { username, avatarUrl })
    if (isAnswered({ status }) || this.isClosed) return
    clearTimeout(this.retry)
    this.retry = setTimeout(() => this.fetchNames(), pause)
  }
}

/** `isShort` while the subtitles need the room. */
export function pagesOf(members: readonly Member[], isShort: boolean): Member[][] {
  const size = isShort ? 9 : 12
  return Array.from({ length: Math.ceil(members.length / size) }, (_, page) =>
    members.slice(page * size, (page + 1) * size),
  )
}
