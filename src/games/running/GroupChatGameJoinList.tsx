/*
 * Renders the running games of a group as rows that can be tapped to join. The list comes from the
 * join logic passed in, and a tap hands the whole entry back to it, so nothing here decides
 * whether joining succeeds. Each row works out from its entry how full the game is and whether it
 * is over, and uses both for styling only.
 */
import { observer } from 'mobx-react-lite'
import { S } from '../../l10n/S'
import type { GameJoinLogicModel } from '../../model/game/GameInfoModel'
import { gameStateFromStatus } from '../../model/game/gameStates'
import { svgUrl } from '../../ui/pictures/svgUrl'
import { ComAppBar } from '../../ui/widgets/ComAppBar'
import { CommonErrorWidget } from '../../ui/widgets/CommonErrorWidget'
import { BuildShimmerContainer } from '../../ui/widgets/images/BuildShimmerContainer'
import { GroupMemberAvatar } from '../../ui/widgets/images/GroupMemberAvatar'
import { NetworkImage } from '../../ui/widgets/images/NetworkImage'
import { SvgIcon } from '../../ui/widgets/SvgIcon'
import { TapHigh } from '../../ui/widgets/TapHigh'
import type { GameJoinLogic } from '../GameJoinLogic'
import styles from './GroupChatGameJoinList.module.css'

/** Lists the games running in a group, so that members can join them. */
export const GroupChatGameJoinList = observer(function GroupChatGameJoinList({
  games,
}: {
  games: GameJoinLogic
}) {
  const { gameList } = games
  return (
    <div className={styles.page}>
      <ComAppBar title={S.current.xxGamesLiveNow(gameList.length)} />
      <ul className={styles.list}>
        {gameList.map((running) => (
          <li key={running.game_group_info?.game_group_id}>
            <CommonErrorWidget resetKey={running}>
              <RunningGameRow runningGame={running} onTap={() => void games.join(running)} />
            </CommonErrorWidget>
          </li>
        ))}
      </ul>
    </div>
  )
})

/**
 * Parts of an entry may be missing, so each read has a fallback and the row still renders with
 * empty texts or zero counts.
 */
function RunningGameRow({ runningGame, onTap }: { runningGame: GameJoinLogicModel; onTap: () => void }) {
  const { game, game_group_info: info, owner_user: owner } = runningGame
  const [playerCount, maxPlayers] = [info?.game_member_count ?? 0, game?.gameMaxMember ?? 0]
  // Somebody already in the game may return even when it is full: 4 of 4 is open to a player of
  // that game and closed to others, while 3 of 4 is open to everybody. With both counts missing, 0
  // < 0 leaves it closed. This only sets data-open; a tap calls onTap either way.
  const canJoin = info?.is_in_game || playerCount < maxPlayers
  // A missing status is looked up as 0.
  const isOver = gameStateFromStatus(info?.game_status ?? 0) === 'finished'
  const errorImage = <img src={svgUrl('template_list_item_placeholder')} alt="" />
  return (
    <TapHigh className={styles.game} onTap={onTap} aria-label={game?.gameName}>
      <NetworkImage
        url={game?.gameListImage ?? ''}
        placeholder={<BuildShimmerContainer tone="grey" />}
        errorView={errorImage}
      />
      {game?.gameBillingType === 0 && (
        <span className={styles.gem}>
          <SvgIcon name="game_blue_drill" size={24} />
        </span>
      )}
      <div className={styles.text}>
        <h2>{game?.gameName}</h2>
        <p data-over={isOver || undefined}>
          <GroupMemberAvatar avatarUrl={owner?.avatar_url ?? ''} width={20} height={20} radius={10} />
          <span>{owner?.username}</span>
          <SvgIcon name="count" size={14} />
          {playerCount}/{maxPlayers}
        </p>
      </div>
      <span className={styles.join} data-open={canJoin || undefined}>
        {S.current.join}
      </span>
    </TapHigh>
  )
}
