import { runInAction } from 'mobx'
import type { ApiReply } from '../core/ApiProvider'
import { ask } from '../core/api/ask'
import { isAnswered } from '../core/api/isAnswered'
import { isDone } from '../core/api/isDone'
import { mayBeDone } from '../core/api/mayBeDone'
import { memoryOfRequests } from '../core/api/RequestNames'
import { currentUserId } from '../core/currentUserId'
import { eventBus } from '../core/EventBus'
import { GroupInfoEvent } from '../core/events/GroupInfoEvent'
import { LoadingUtil } from '../core/feedback/LoadingUtil'
import { showFailToast, showSuccessToast } from '../core/feedback/toastUtil'
import { onNetworkBack } from '../core/onNetworkBack'
import { locator } from '../core/ServiceLocator'
import { AgoraLogic } from '../im/AgoraLogic'
import { fetchNewGroup } from '../im/fetchNewGroup'
import { groupIdOf, loadMembers } from '../im/loadGroup'
import { failureText } from '../l10n/failureText'
import { S } from '../l10n/S'
import type { GroupChat } from '../model/group/GroupChat'
import type { GroupId } from '../model/group/ids'
import { addMembers, createGroup } from '../model/group/memberCalls'
import type { SearchUserBean } from '../model/person/SearchUserBean'
import { GroupManageUtils } from './GroupManageUtils'
import { leaveGroup } from './leaveGroup'
import { storedRoles } from './storedRoles'

/** How the back end finds an account. */
export type Invitee = Pick<SearchUserBean, 'registration_credential' | 'auth_type'>

/** A group on its way. It is made once, however often inviting its people has to be tried. */
export class NewGroup {
  private made: GroupChat | undefined
  /** No answer came when it was to be made. There may be one all the same: until then the back end tells by this name. */
  private lost: { requestName: string; until: number } | undefined
  private stopWaiting = () => {}
  /** Of the one who makes it: the session may have ended when there is an answer. */
  private readonly agora = locator.find(AgoraLogic)
  /** One after the other: whoever gives up leaves only once it is known who has come. */
  private work: Promise<unknown> = Promise.resolve()
  /** Of the last attempt or surrender: an earlier one stops where it would get in the way. */
  private turn = 0

  /** Undefined when that fails; the user has been told why, and may try again. */
  startWith(people: readonly Invitee[]): Promise<GroupChat | undefined> {
    this.stopWaiting()
    const turn = ++this.turn
    return LoadingUtil.during(this.inTurn(() => this.start(people, turn)))
  }

  /** The user has given up. Nobody wants an empty group; one that somebody is in stays. */
  abandon(): void {
    this.stopWaiting()
    const turn = ++this.turn
    void this.inTurn(async () => {
      if (this.lostRequest) await this.make()
      const isOver = this.made ? await this.leaveIfEmpty(this.made) : !this.lostRequest
      if (!isOver && turn === this.turn) this.stopWaiting = onNetworkBack(() => this.abandon())
    })
  }

  private inTurn<T>(act: () => Promise<T>): Promise<T> {
    const done = this.work.then(act)
    this.work = done.catch(() => {})
    return done
  }

  private get lostRequest() {
    const isKnown = this.lost && Date.now() < this.lost.until && locator.maybeFind(AgoraLogic) === this.agora
    return isKnown ? this.lost : undefined
  }

  private async start(people: readonly Invitee[], turn: number): Promise<GroupChat | undefined> {
    const making = this.made ? undefined : await this.make()
    // Nobody is invited into a group that the user has given up.
    if (turn !== this.turn) return undefined
    if (!this.made) return failed(making!)
    const reply = await invite(this.made.groupId!, people)
    if (!isDone(reply)) return failed(reply)
    const group = await fetchNewGroup(this.made.imGroupId)
    if (!group) return void showFailToast(S.current.systemBusyPleaseTryAgain)
    this.made = undefined
    succeeded(S.current.groupCreatedSuccessfully)
    return group
  }

  private async make(): Promise<ApiReply> {
    // Under a name of its own: the group that another attempt is about to leave is not this one.
    const fresh = { requestName: crypto.randomUUID(), until: Date.now() + memoryOfRequests }
    const request = this.lostRequest ?? fresh
    const call = { ...createGroup, requestName: request.requestName }
    const created = await ask(call, { source: 2, is_pre_existing_artifact: false, cardinality: 1 })
    // Too busy, the back end tells nothing of an earlier attempt.
    if (mayBeDone(created)) this.lost = request
    else if (isAnswered(created)) this.lost = undefined
    if (created.answer) {
      const { cooperation_group_id: groupId, third_chat_group_id: imGroupId } = created.answer
      const group = this.agora.groupOf(imGroupId)
      runInAction(() => {
        group.groupId = groupId
      })
      this.made = group
    }
    return created
  }

  /** False when the back end was out of reach. */
  private async leaveIfEmpty(group: GroupChat): Promise<boolean> {
    const members = await loadMembers(group)
    if (members.answer && group.people.some(({ id }) => id !== currentUserId())) return true
    // Who is refused has left already, though nobody told them.
    const isLeft = isAnswered(members.answer ? await leaveGroup(group) : members)
    if (isLeft) this.made = undefined
    return isLeft
  }
}

/** False when that fails; the user has been told why. */
export async function addPeopleTo(group: GroupChat, people: readonly Invitee[]): Promise<boolean> {
  const inviting = groupIdOf(group).then((groupId) => invite(groupId, people))
  const reply = await LoadingUtil.during(inviting)
  const areAdded = isDone(reply)
  if (areAdded) {
    eventBus.fire(new GroupInfoEvent({ refreshMembers: true, conversationId: group.imGroupId }))
    succeeded(S.current.addedToGroupSuccessfully)
  } else failed(reply)
  return areAdded
}

function invite(groupId: GroupId, people: readonly Invitee[]) {
  const role = GroupManageUtils.getDefaultRole(storedRoles.getRoleInfoData())
  return ask(addMembers, {
    group_id: groupId,
    user_infos: people.map(({ registration_credential = '', auth_type = '' }) => ({
      registration_credential,
      auth_type,
      role_id: role?.role_id ?? '',
    })),
  })
}

function succeeded(text: string): void {
  showSuccessToast(text, { snackPosition: 'top' })
}

function failed(reply: ApiReply): undefined {
  showFailToast(failureText(reply))
}
