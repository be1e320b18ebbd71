import { ComAppBar } from '../../ui/widgets/ComAppBar'
import type { GameRoomProps } from '../groupChatGamePage'

/** The stage of a game: its story, and what the players answer. */
export function GroupChatGamePage({ title }: GameRoomProps) {
  return <ComAppBar title={title} />
}
