import type { GameCardInfo } from './GameCardInfo'

/** A message has told of a game that runs in a group, or of a change in it. */
export class GameCardEvent {
  constructor(
    readonly card: GameCardInfo,
    /** False when the message was known and has changed. */
    readonly isNew: boolean,
  ) {}
}
