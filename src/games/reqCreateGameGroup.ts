import { ask } from '../core/api/ask'
import { LoadingUtil } from '../core/feedback/LoadingUtil'
import { showFailToast } from '../core/feedback/toastUtil'
import { wordsIn } from '../l10n/failureText'
import { S } from '../l10n/S'
import { createGameGroup, type GameModel } from '../model/game/gameCalls'
import type { ImGroupId } from '../model/group/ids'
import { GameUtil } from '../routes/GameUtil'

interface Wish {
  gameId: string
  /** The game is announced in this group. */
  parentAgoraGroupId?: ImGroupId
  /** Only the beginning, to try it out. */
  gameExperience?: boolean
  /** The user's picture plays along. */
  isUserProfile?: boolean
}

/** Makes a group to which friends can be invited. Undefined when there is none: the user has been told why. */
export async function reqCreateGameGroup(wish: Wish): Promise<GameModel | undefined> {
  if (wish.gameId === '') {
    showFailToast('The gameId cannot be empty.')
    return undefined
  }
  LoadingUtil.show(3)
  const { answer, body } = await ask(createGameGroup, {
    source: '2',
    is_pre_existing_artifact: false,
    cardinality: 1,
    group_type: 10,
    game_id: wish.gameId,
    parent_agora_group_id: wish.parentAgoraGroupId || undefined,
    game_experience: wish.gameExperience,
    is_user_profile: wish.isUserProfile,
  })
  LoadingUtil.dismiss()
  if (answer?.payment_type === 'play_now') return answer
  if (answer) void GameUtil.navigateByCode(answer.payment_type)
  else showFailToast(wordsIn(body, 'message', 'detail') ?? S.current.systemBusyPleaseTryAgain)
  return undefined
}
