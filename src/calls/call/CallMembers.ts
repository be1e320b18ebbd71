import { action, computed, makeObservable, observableShallow } from 'mobx'
import { ask } from '../../core/api/ask'
import { isRetryable } from '../../core/api/isRetryable'
import { getUserByRtcId } from '../../model/call/rtcEndpoints'
import { assistantRtcId, transcriberRtcIds } from '../../model/call/rtcUsers'
import { Member } from './Member'

interface MemberProfile {
  username?: string | undefined
  avatarUrl?: string | undefined
}

/** Delay before a failed request for a name is repeated, in ms. */
const nameRetryDelay = 5000

/** The members of a call, including the user. */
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

  /** The assistant first. If there are more than two members, the user second. */
  get sortedMembers(): Member[] {
    const assistant = this.find(assistantRtcId)
    const user = this.members.length > 2 ? this.find(this.ownRtcUserId) : undefined
    const others = this.members.filter((member) => member !== assistant && member !== user)
    const sorted = assistant ? [assistant, ...others] : others
    if (user) sorted.splice(1, 0, user)
    return sorted
  }

  find(rtcUserId: number): Member | undefined {
    return this.members.find((member) => member.rtcUserId === rtcUserId)
  }

  /** Ignores the transcription service, which also joins the voice channel. */
  add(rtcUserId: number, profile?: MemberProfile): void {
    if (transcriberRtcIds.includes(rtcUserId)) return
    if (!this.find(rtcUserId)) this.members.push(new Member(rtcUserId))
    if (profile) this.setProfile(rtcUserId, profile)
  }

  /** Does nothing if the member has already left. */
  setProfile(rtcUserId: number, { username = '', avatarUrl = '' }: MemberProfile): void {
    const member = this.find(rtcUserId)
    if (member) Object.assign(member, { username, avatarUrl })
  }

  /** Fetches missing names, and tries again later if a request fails. */
  fetchMissingNames(): void {
    clearTimeout(this.retryTimer)
    for (const { username, rtcUserId } of this.members) if (!username) void this.fetchName(rtcUserId)
  }

  /** Stops fetching names. */
  dispose(): void {
    this.isDisposed = true
    clearTimeout(this.retryTimer)
  }

  remove(rtcUserId: number): void {
    const member = this.find(rtcUserId)
    if (member) this.members.splice(this.members.indexOf(member), 1)
  }

  /** Ignores the assistant, whose state is set by `VoiceCall`, because it has no microphone. */
  updateSpeaking(rtcUserIds: readonly number[]): void {
    for (const member of this.members) {
      if (member.rtcUserId !== assistantRtcId) member.isSpeaking = rtcUserIds.includes(member.rtcUserId)
    }
  }

  private async fetchName(rtcUserId: number): Promise<void> {
    const { data, status } = await ask(getUserByRtcId, { rtc_user_id: String(rtcUserId) })
    const { username, avatar_url: avatarUrl } = data?.user ?? {}
    const isKnownUser = data?.status === 200
    if (isKnownUser) this.setProfile(rtcUserId, { username, avatarUrl })
    if (!isRetryable({ status }) || this.isDisposed) return
    clearTimeout(this.retryTimer)
    this.retryTimer = setTimeout(() => this.fetchMissingNames(), nameRetryDelay)
  }
}

/** Splits the participants into pages. Fewer fit on a page with subtitles. */
export function paginateMembers(members: readonly Member[], hasSubtitles: boolean): Member[][] {
  const size = hasSubtitles ? 9 : 12
  return Array.from({ length: Math.ceil(members.length / size) }, (_, page) =>
    members.slice(page * size, (page + 1) * size),
  )
}
