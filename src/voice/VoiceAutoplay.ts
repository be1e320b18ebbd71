import type { ImGroupId } from '../model/group/ids'
import type { GroupChatMessageModel } from '../model/message/GroupChatMessageModel'
import { playedVoices } from './playedVoices'
import { VoicePlayerManagerMulti } from './VoicePlayerManagerMulti'

/** The player is given the time to show a game that was just opened. */
const playbackStartDelay = 4000

const openGames = new Set<VoiceAutoplay>()

/** Lets the messages of a game speak, and those of a chat that have a voice. */
export class VoiceAutoplay {
  /** What has arrived since `wait`. */
  private pendingUrls: string[] | undefined

  constructor(
    private readonly imGroupId: ImGroupId,
    private readonly isGame: boolean,
  ) {}

  /** Returns the way to end it: of a game that was left, nothing speaks. */
  activate(): () => void {
    if (this.isGame) openGames.add(this)
    return () => void openGames.delete(this)
  }

  /** Of games above each other only the last one speaks. What it tells beneath a chat waits for the user. */
  private get isAudible(): boolean {
    return !this.isGame || [...openGames].at(-1) === this
  }

  /** A message has arrived. */
  handleMessage(message: GroupChatMessageModel): void {
    if (!message.voice?.uri || !this.isAudible) return
    const player = VoicePlayerManagerMulti.instance
    this.attachIntroductionVoice(message)
    const urls = [message.voice.uri].filter((url) => url.startsWith('http'))
    if (this.pendingUrls) this.pendingUrls.push(...urls)
    else player.appendPlaylist(urls)
  }

  /** The story so far is about to be read out; what arrives meanwhile belongs behind it. */
  holdNewMessages(): void {
    this.pendingUrls = []
  }

  /** The game is opened with these messages, newest first. */
  async playHistory(messages: readonly GroupChatMessageModel[]): Promise<void> {
    const played = playedVoices.getUrls(this.imGroupId)
    const urls = messages.flatMap(({ voice }) => voice?.uri ?? []).filter((url) => !played.includes(url))
    await new Promise((resolve) => setTimeout(resolve, playbackStartDelay))
    const { pendingUrls = [] } = this
    this.pendingUrls = undefined
    if (!this.isAudible) return
    const player = VoicePlayerManagerMulti.instance
    player.setPlayedUrls(played)
    player.setPlaylist([...urls.reverse(), ...pendingUrls], this.imGroupId)
    for (const message of messages) this.attachIntroductionVoice(message)
  }

  /** The introduction speaks before its message is there; the message then shows that voice as its own. */
  attachIntroductionVoice(message: GroupChatMessageModel): void {
    if (message.notification_type !== 'game_introduction') return
    const { firstUrl } = VoicePlayerManagerMulti.instance
    if (firstUrl) message.setVoiceUri(firstUrl)
  }
}
