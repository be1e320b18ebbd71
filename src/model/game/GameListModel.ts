import { observable, runInAction } from 'mobx'
import { type Codec, type Decoded, fieldsOf, required, validationError } from '../../core/json/Codec'
import { missingInteger } from '../../core/json/missingInteger'
import { Game } from './Game'

/** A game from the catalog, with the state of its card. */
export class GameListModel extends fieldsOf(Game) {
  id = missingInteger
  readonly #isShowGameGifBg = observable.box(false)

  constructor(values: Partial<GameListModel> = {}) {
    super()
    Object.assign(this, values)
  }

  /** Whether the card shows the animated image. Observable, never stored. */
  get isShowGameGifBg(): boolean {
    return this.#isShowGameGifBg.get()
  }

  set isShowGameGifBg(isShown: boolean) {
    runInAction(() => this.#isShowGameGifBg.set(isShown))
  }

  /** Throws if any value has the wrong type. */
  static fromJson(json: unknown): GameListModel {
    const error = validationError(required(Game), json)
    if (error) throw new TypeError(error)
    const { isTeenMode, ...fields } = Game.read(json)!
    return new GameListModel({ ...fields, gameIsTeenMode: fields.gameIsTeenMode ?? isTeenMode })
  }

  /** For lists of games in a response. Invalid games read as undefined. */
  static readonly codec: Codec<GameListModel> = {
    read: (value) => (validationError(required(Game), value) ? undefined : GameListModel.fromJson(value)),
    findError: (value, path) => validationError(required(Game), value, path),
    write: (game) => game.toJson(),
  }

  toJson() {
    return Game.write!(this as Decoded<typeof Game>)
  }

  /** For `JSON.stringify`. */
  toJSON() {
    return this.toJson()
  }
}
