import { readFile } from 'node:fs/promises'
import { buffer } from 'node:stream/consumers'
import sharp from 'sharp'
import type { Backend } from '../Backend'
import { limitRendering } from '../files/openImage'
import { drawDefaultUserAvatar } from '../groups/drawDefaultUserAvatar'
import type { Group } from '../groups/Groups'
import type { Collection } from '../Store'
import type { Game } from './catalog'
import { drawPoster, posterHeight, posterWidth } from './drawPoster'

interface FinishedGame {
  gameId: string
  ending: string
  /** Ids instead of names, so that deleted accounts disappear from the poster. */
  players: string[]
}

/** Posters of finished games. They show the players with their avatars for games. */
export class FinishedGamePosters {
  private readonly finishedGames: Collection<FinishedGame>
  private readonly profiles: Collection<{ avatarUrl?: string }>
  /** By user id, so that each user is asked only once. */
  private readonly askedForPortrait: Collection<true>

  constructor(
    private readonly backend: Backend,
    private readonly readGameImage: (game: Game) => Buffer,
  ) {
    this.finishedGames = backend.store.collection('games.posters')
    this.profiles = backend.store.collection('gameProfiles')
    this.askedForPortrait = backend.store.collection('games.asked')
  }

  /** Saves what the poster shows, and returns its file name. The image is rendered when the app requests it. */
  create(group: Group, { id: gameId }: Game, ending: string): string {
    const id = crypto.randomUUID()
    const players = this.backend.groups.membersWithoutAssistant(group).map(({ userId }) => userId)
    this.finishedGames.put(id, { gameId, ending, players })
    return `posters/${id}.jpg`
  }

  /** Undefined if the poster doesn't exist. */
  async renderJpeg(id: string, gameById: (id: string) => Game | undefined): Promise<Buffer | undefined> {
    const finishedGame = this.finishedGames.get(id)
    const game = finishedGame && gameById(finishedGame.gameId)
    if (!game) return undefined
    const accounts = finishedGame.players.flatMap((userId) => this.backend.accounts.byId(userId) ?? [])
    const players = await Promise.all(
      accounts.map(async ({ id, username: name, avatarUrl }) => {
        const portrait = await this.portraitAt(this.profiles.get(id)?.avatarUrl ?? avatarUrl)
        return { name, portrait }
      }),
    )
    const poster = drawPoster({ title: game.name, ending: finishedGame.ending, players })
    return limitRendering(() =>
      sharp(this.readGameImage(game))
        .resize(posterWidth, posterHeight)
        .composite([{ input: Buffer.from(poster) }])
        .jpeg({ quality: 88 })
        .toBuffer(),
    )
  }

  /** Returns true only once per user, and only if they have no avatar for games. */
  consumePortraitSuggestion(group: Group): boolean {
    const { userId = '' } = this.backend.groups.membersWithoutAssistant(group)[0] ?? {}
    if (this.askedForPortrait.get(userId) || this.profiles.get(userId)?.avatarUrl) return false
    this.askedForPortrait.put(userId, true)
    return true
  }

  /** Returns an avatar as a data URL. Undefined if it isn't one of this back end's images. */
  private async portraitAt(url: string): Promise<string | undefined> {
    const demoAvatar = url.match(/\/files\/ready\/(\w+)\.svg$/)?.[1]
    if (demoAvatar) {
      return toDataUrl(
        'png',
        await readFile(new URL(`../groups/pictures/${demoAvatar}.png`, import.meta.url)),
      )
    }
    const defaultAvatarId = url.match(/\/files\/faces\/(\d+)\.svg$/)?.[1]
    if (defaultAvatarId) return toDataUrl('svg+xml', Buffer.from(drawDefaultUserAvatar(defaultAvatarId)))
    const thumbnail = this.backend.files.byPath(url)?.thumbnailId
    return thumbnail ? toDataUrl('jpeg', await buffer(this.backend.files.read(thumbnail))) : undefined
  }
}

const toDataUrl = (type: string, content: Buffer) => `data:image/${type};base64,${content.toString('base64')}`
