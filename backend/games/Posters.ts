import { readFile } from 'node:fs/promises'
import { buffer } from 'node:stream/consumers'
import { Studio } from '../assistant/pictures/Studio'
import type { Backend } from '../Backend'
import { drawFace } from '../groups/drawFace'
import type { Group } from '../groups/Groups'
import type { Collection } from '../Store'
import type { Game } from './catalogue'
import { drawPoster, posterWidth } from './drawPoster'

interface Ended {
  gameId: string
  ending: string
  /** Their ids: whoever deletes their account is gone from here, too. */
  players: string[]
}

/** The pictures that remain of stories. People appear in them as they want to be seen in games. */
export class Posters {
  private readonly ended: Collection<Ended>
  private readonly profiles: Collection<{ avatarUrl?: string }>
  /** Who has been asked for a picture of themselves. Once is enough. */
  private readonly asked: Collection<true>
  private readonly studio = new Studio()

  constructor(
    private readonly backend: Backend,
    private readonly pictureOf: (game: Game) => Buffer,
  ) {
    this.ended = backend.store.collection('games.posters')
    this.profiles = backend.store.collection('gameProfiles')
    this.asked = backend.store.collection('games.asked')
  }

  /** The name of its file. */
  make(group: Group, { id: gameId }: Game, ending: string): string {
    const id = crypto.randomUUID()
    const players = this.backend.groups.people(group).map(({ userId }) => userId)
    this.ended.put(id, { gameId, ending, players })
    return `posters/${id}.jpg`
  }

  /** A JPEG; undefined when there is no such poster. */
  async picture(id: string, gameById: (id: string) => Game | undefined): Promise<Uint8Array | undefined> {
    const ended = this.ended.get(id)
    const game = ended && gameById(ended.gameId)
    if (!game) return undefined
    const accounts = ended.players.flatMap((userId) => this.backend.accounts.byId(userId) ?? [])
    const players = await Promise.all(
      accounts.map(async ({ id, username: name, avatarUrl }) => {
        const portrait = await this.portraitAt(this.profiles.get(id)?.avatarUrl ?? avatarUrl)
        return { name, portrait }
      }),
    )
    const picture = inAddress('webp', this.pictureOf(game))
    const draw = () => drawPoster({ picture, title: game.name, ending: ended.ending, players })
    return this.studio.picture(id, draw, posterWidth)
  }

  /** True once for each person who has given the games no picture of themselves. */
  asksForPortrait(group: Group): boolean {
    const { userId = '' } = this.backend.groups.people(group)[0] ?? {}
    if (this.asked.get(userId) || this.profiles.get(userId)?.avatarUrl) return false
    this.asked.put(userId, true)
    return true
  }

  close(): void {
    this.studio.close()
  }

  private async portraitAt(url: string): Promise<string | undefined> {
    const ready = url.match(/\/files\/ready\/(\w+)\.svg$/)?.[1]
    if (ready) {
      return inAddress('png', await readFile(new URL(`../groups/pictures/${ready}.png`, import.meta.url)))
    }
    const drawn = url.match(/\/files\/faces\/(\d+)\.svg$/)?.[1]
    if (drawn) return inAddress('svg+xml', Buffer.from(drawFace(drawn)))
    const thumbnail = this.backend.files.byPath(url)?.thumbnailId
    return thumbnail ? inAddress('jpeg', await buffer(this.backend.files.read(thumbnail))) : undefined
  }
}

const inAddress = (type: string, content: Buffer) => `data:image/${type};base64,${content.toString('base64')}`
