import { observable, runInAction } from 'mobx'
import { type Codec, type Decoded, fieldsOf, required, validationError } from '../../core/json/Codec'
import { unsetInteger } from '../../core/json/unsetInteger'
import { Game } from './Game'

/** A game of the catalogue: its card may move. */
export class GameListModel extends fieldsOf(Game) {
  id = unsetInteger
  readonly #isShowGameGifBg = observable.box(false)

  constructor(values: Partial<GameListModel> = {}) {
    super()
    Object.assign(this, values)
  }

  /** The card moves. Observable, and never stored. */
  get isShowGameGifBg(): boolean {
    return this.#isShowGameGifBg.get()
  }

  set isShowGameGifBg(isShown: boolean) {
    runInAction(() => this.#isShowGameGifBg.set(isShown))
  }

  /** One value of a wrong type fails the whole game. */
  static fromJson(json: unknown): GameListModel {
    const fault = validationError(required(Game), json)
    if (fault) throw new TypeError(fault)
    const { isTeenMode, ...fields } = Game.read(json)!
    return new GameListModel({ ...fields, gameIsTeenMode: fields.gameIsTeenMode ?? isTeenMode })
  }

  /** For lists of games in an answer. */
  static readonly codec: Codec<GameListModel> = {
    read: (value) => (validationError(required(Game), value) ? undefined : GameListModel.fromJson(value)),
    findFault: (value, place) => validationError(required(Game), value, place),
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
