/*
 * Takes the user from a game's invitation card into its group chat. Ended games, games withheld in
 * teen mode and quick repeated taps are turned away before any request is made. Otherwise the join
 * request runs behind a loading indicator, and its status decides between opening the game page
 * and showing a failure toast.
 */
import { AnalyticsManager } from '../../../core/AnalyticsManager'
import { ask } from '../../../core/api/ask'
import { LoadingUtil } from '../../../core/feedback/LoadingUtil'
import { showFailToast, showInfoToast } from '../../../core/feedback/toastUtil'
import { locator } from '../../../core/ServiceLocator'
import { StorageService } from '../../../core/StorageService'
import { wordsIn } from '../../../l10n/failureText'
import { S } from '../../../l10n/S'
import type { GameCardInfo } from '../../../model/game/GameCardInfo'
import type { ImGroupId } from '../../../model/group/ids'
import { joinGameGroup } from '../../../model/group/memberCalls'
import { AnalyticEvent } from '../../../platform/analytics/AnalyticEvent'
import { groupChatGamePage, teenModeDialog } from '../../../routes/pages'
import { TeenModeLogic } from '../../../user/TeenModeLogic'

/**
 * Both sides must be exactly true, so a card without a game, or an app without a registered
 * TeenModeLogic, withholds nothing.
 */
export const isWithheld = ({ game }: GameCardInfo): boolean =>
  game?.game_is_teen_mode === true && locator.maybeFind(TeenModeLogic)?.isOpen === true

/** A second tap comes easily before the first one shows. */
const pause = 1000
/** Nothing else can be done meanwhile. */
const patience = 10_000
/**
 * Time of the last attempt per group id, shared by all cards, so two cards for the same game also
 * share the pause.
 */
const lastJoined = new Map<string, number>()

/** Takes the user into the game that a card in this group invites to. */
export async function joinGame(card: GameCardInfo, parentGroupId: ImGroupId): Promise<void> {
  const { game, game_status, game_sub_group_id: groupId, game_sub_agora_group_id: imGroupId = '' } = card
  locator.maybeFind(AnalyticsManager)?.event(AnalyticEvent.gameFromTazuriShare, { game_id: game?.game_id })
  if (game_status === 2) return showInfoToast(S.current.game + S.current.ended)
  if (isWithheld(card)) return void teenModeDialog.open({ status: 'disable' })
  // After an attempt at 5000 ms, a tap at 5600 is ignored, while one at 6000 goes through. A card
  // without a group id ends here silently.
  if (!groupId || Date.now() - (lastJoined.get(groupId) ?? 0) < pause) return
  // Noted before the request, so failed attempts count too. Ignored taps don't get here and thus
  // don't prolong the pause.
  lastJoined.set(groupId, Date.now())

  const { registrationCredential, authType } = locator.find(StorageService).getUserInfoData()
  LoadingUtil.show(3)
  const { status, body } = await ask(
    { ...joinGameGroup, timeout: patience },
    {
      group_id: groupId,
      user_infos: [{ registration_credential: registrationCredential, auth_type: authType }],
    },
  )
  LoadingUtil.dismiss()
  if (status === 200) {
    void groupChatGamePage.open({
      title: game?.game_name ?? S.current.game,
      groupId: imGroupId,
      parentGroupId,
      gameId: game?.game_id ?? '',
    })
    return
  }
  // No status means that no response came. Otherwise the server's own words win; without them, a
  // 400 stays silent and a 500 shows the word for game followed by "500".
  const words =
    status === undefined
      ? S.current.networkConnectionFailedPleaseTryAgain
      : (wordsIn(body, 'detail') ?? (status === 400 ? undefined : `${S.current.game}: ${status}`))
  if (words) showFailToast(words)
}
