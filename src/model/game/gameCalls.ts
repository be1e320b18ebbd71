import { call, Outcome } from '../../core/api/call'

/** The user's first game, unless there is one. */
export const createDefaultGame = call('GET', '/api/group_chat_v2/create_default_game', {}, Outcome)
