import type { GameCardInfo } from './GameCardInfo'

/** Fired when the card of a running game arrives in a group or changes. */
export class GameCardMessageEvent {
  constructor(
    readonly card: GameCardInfo,
    /** False if an existing card has changed. */
    readonly isNew: boolean,
  ) {}
}
