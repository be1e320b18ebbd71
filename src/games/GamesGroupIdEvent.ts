import type { ImGroupId } from '../model/group/ids'

/** The user plays a game in another group than before, or no longer. */
export class GamesGroupIdEvent {
  constructor(
    readonly gameId: string,
    /** Empty when there is none. */
    readonly thirdChatGroupId: ImGroupId,
  ) {}
}
