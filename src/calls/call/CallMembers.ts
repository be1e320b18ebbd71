import { action, computed, makeObservable, observableShallow } from 'mobx'
import { ask } from '../../core/api/ask'
import { isFinalResponse } from '../../core/api/isFinalResponse'
import { getRtcUser } from '../../model/call/rtcCalls'
import { assistantRtcId, transcriberRtcIds } from '../../model/call/rtcUsers'
import { Member } from './Member'

interface MemberProfile {
  username?: string | undefined
  avatarUrl?: string | undefined
}

/** Between two questions for a name that can't be had. */
const nameRetryDelay = 5000

/** Who is in a call, the user included. */
export class CallMembers {
  ownRtcUserId = 0
  private readonly members: Member[] = []
  private retryTimer: ReturnType<typeof setTimeout> | undefined
  private isDisposed = false

  constructor() {
    makeObservable<this, 'members'>(this, {
      members: observableShallow,
      sortedMembers: computed,
      add: action,
      setProfile: action,
      remove: action,
      updateSpeaking: action,
    })
  }

  /** The assistant first, and in a larger round the user second. */
  get sortedMembers(): Member[] {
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

  add(rtcUserId: number, person?: MemberProfile): void {
    if (transcriberRtcIds.includes(rtcUserId)) return
    if (!this.find(rtcUserId)) this.members.push(new Member(rtcUserId))
    if (person) this.setProfile(rtcUserId, person)
  }

  /** Nothing happens when they have left by now. */
  setProfile(rtcUserId: number, { username = '', avatarUrl = '' }: MemberProfile): void {
    const member = this.find(rtcUserId)
    if (member) Object.assign(member, { username, avatarUrl })
  }

  /** Asks who those are whose names aren't known; once more after a while when there is no answer. */
  fetchNames(): void {
    clearTimeout(this.retryTimer)
    for (const { username, rtcUserId } of this.members) if (!username) void this.fetchName(rtcUserId)
  }

  /** The call is over: nobody needs their names any more. */
  dispose(): void {
    this.isDisposed = true
    clearTimeout(this.retryTimer)
  }

  remove(rtcUserId: number): void {
    const member = this.find(rtcUserId)
    if (member) this.members.splice(this.members.indexOf(member), 1)
  }

  /** The assistant has no microphone: it says by itself when it speaks. */
  updateSpeaking(rtcUserIds: readonly number[]): void {
    for (const member of this.members) {
      if (member.rtcUserId !== assistantRtcId) member.isSpeaking = rtcUserIds.includes(member.rtcUserId)
    }
  }

  private async fetchName(rtcUserId: number): Promise<void> {
    const { data, status } = await ask(getRtcUser, { rtc_user_id: String(rtcUserId) })
    const { username, avatar_url: avatarUrl } = data?.user ?? {}
    if (data?.status === 200) this.setProfile(rtcUserId, { username, avatarUrl })
    if (isFinalResponse({ status }) || this.isDisposed) return
    clearTimeout(this.retryTimer)
    this.retryTimer = setTimeout(() => this.fetchNames(), nameRetryDelay)
  }
}

/** `isShort` while the subtitles need the room. */
export function paginateMembers(members: readonly Member[], isShort: boolean): Member[][] {
  const size = isShort ? 9 : 12
  return Array.from({ length: Math.ceil(members.length / size) }, (_, page) =>
    members.slice(page * size, (page + 1) * size),
  )
}
