/*
 * Ties the player list to its route as a sheet, and defines the props that it has to be opened
 * with.
 */
import { page } from '../../core/navigator/page'
import type { GroupUserBean } from '../../model/person/GroupUserBean'
import { PlayerOnlineSheet } from './PlayerOnlineSheet'

export interface PlayerOnlineSheetProps {
  members: readonly GroupUserBean[]
  maxMember: number
  onInvite: () => void
}

/** Who plays. */
export const playerOnlineSheet = page<PlayerOnlineSheetProps>('/PlayerOnlineSheet', () => PlayerOnlineSheet, {
  kind: 'sheet',
})
