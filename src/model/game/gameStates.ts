/** How far the game of a group is. */
export type GameState = 'notStarted' | 'inProgress' | 'finished' | 'defaultSate'

const states: readonly GameState[] = ['notStarted', 'inProgress', 'finished']

/** By the `game_status` of the group. */
export const gameStateFromStatus = (status: number): GameState => states[status] ?? 'defaultSate'

/** Who the signed-in user is in a game room. */
export type GameIdentity = 'host' | 'player' | 'defaultIdentity'

/** The two halves of the catalogue: plots and characters. */
export type GameCategory = 'script' | 'persona'

/** What the sheet of a game room opens with. */
export type GameSettingsSharePageType = 'settings' | 'share'
