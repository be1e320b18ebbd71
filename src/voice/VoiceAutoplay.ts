import type { ImGroupId } from '../model/group/ids'
import type { GroupChatMessageModel } from '../model/message/GroupChatMessageModel'
import { playedGameVoices } from './playedGameVoices'
import { VoicePlayerManagerMulti } from './VoicePlayerManagerMulti'

/** Lets the user see a game that was just opened before it starts to speak, in ms. */
const playbackStartDelay = 4000

const openGames = new Set<VoiceAutoplay>()

/** Automatically plays the voices of messages in a game or chat. */
export class VoiceAutoplay {
  /** Voices that have arrived since `holdNewMessages`. */
  private pendingUrls: string[] | undefined

  constructor(
    private readonly imGroupId: ImGroupId,
    private readonly isGame: boolean,
  ) {}

  /** Call when the conversation opens, because only the top game plays. Returns a function to call when it closes. */
  activate(): () => void {
    if (this.isGame) openGames.add(this)
    return () => void openGames.delete(this)
  }

  /**
   * If several games are open, only the top one plays. While a chat covers it, its voices wait until the user returns.
   */
  private get isAudible(): boolean {
    return !this.isGame || [...openGames].at(-1) === this
  }

  handleMessage(message: GroupChatMessageModel): void {
    if (!message.voice?.uri || !this.isAudible) return
    const player = VoicePlayerManagerMulti.instance
    this.attachIntroductionVoice(message)
    const { uri } = message.voice
    if (!uri.startsWith('http')) return
    if (this.pendingUrls) this.pendingUrls.push(uri)
    else player.appendPlaylist([uri])
  }

  /** Call before `playHistory`, so that messages that arrive in the meantime are played after the history. */
  holdNewMessages(): void {
    this.pendingUrls = []
  }

  /** @param messages the messages that the game opens with, newest first */
  async playHistory(messages: readonly GroupChatMessageModel[]): Promise<void> {
    const played = playedGameVoices.getUrls(this.imGroupId)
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

  /** The introduction starts to play before its message arrives. The message then shows that voice as its own. */
  attachIntroductionVoice(message: GroupChatMessageModel): void {
    if (message.notification_type !== 'game_introduction') return
    const { firstUrl } = VoicePlayerManagerMulti.instance
    if (firstUrl) message.setVoiceUri(firstUrl)
  }
}
