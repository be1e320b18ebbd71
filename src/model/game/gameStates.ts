export type GameState = 'notStarted' | 'inProgress' | 'finished' | 'defaultSate'

const states: readonly GameState[] = ['notStarted', 'inProgress', 'finished']

/** Converts the `game_status` from the back end: 0 not started, 1 in progress, 2 finished. */
export const gameStateFromStatus = (status: number): GameState => states[status] ?? 'defaultSate'

/** The signed-in user's role in a game room. */
export type GameIdentity = 'host' | 'player' | 'defaultIdentity'

/** The tabs of the catalog: plots and characters. */
export type GameCategory = 'script' | 'persona'

/** The view that a game room's sheet opens with. */
export type GameSettingsSharePageType = 'settings' | 'share'
