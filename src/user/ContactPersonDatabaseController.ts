import { makeObservable, observableRef, runInAction } from 'mobx'
import { ask } from '../core/api/ask'
import type { Question } from '../core/api/call'
import { isAnswered } from '../core/api/isAnswered'
import { currentUserId } from '../core/currentUserId'
import { showFailToast, showInfoToast } from '../core/feedback/toastUtil'
import { inAppLogUtil } from '../core/inAppLogUtil'
import { locator } from '../core/ServiceLocator'
import { session } from '../core/Session'
import { DBManager } from '../database/DBManager'
import { UserRelationship } from '../database/UserRelationship'
import { UserRelationshipHelper } from '../database/UserRelationshipHelper'
import { failureText } from '../l10n/failureText'
import type { GroupUserBean } from '../model/person/GroupUserBean'
import { getRelationships, renameContact, setRelationship } from '../model/person/peopleCalls'
import type { UserShipModel } from '../model/person/UserShipModel'

const contact = 1

const shortestPause = 2_000
const longestPause = 60_000

/** The people whom the signed-in user has among the contacts, and the names that the user gives them. Observable. */
export class ContactPersonDatabaseController {
  /** The user's name for each contact, by their ids; empty for those who go by their own. */
  remarkNames: ReadonlyMap<string, string> = new Map()

  private nextTry: ReturnType<typeof setTimeout> | undefined

  constructor() {
    makeObservable(this, { remarkNames: observableRef })
  }

  onInit(): void {
    void this.load()
  }

  onClose(): void {
    clearTimeout(this.nextTry)
  }

  isContact(userId: string | undefined): boolean {
    return this.remarkNames.has(userId ?? '')
  }

  /** Undefined for somebody who has none. */
  remarkNameOf(userId: string | undefined): string | undefined {
    return this.remarkNames.get(userId ?? '') || undefined
  }

  /** The name to show: the user's own for them, else their name in the group, else that of their account. */
  nameOf({ id, username, usernick }: Pick<GroupUserBean, 'id' | 'username' | 'usernick'>): string {
    return this.remarkNameOf(id) || usernick || username || ''
  }

  /** Makes somebody a contact. False when the back end refuses; the user has been told why. */
  async add(userId: string): Promise<boolean> {
    const reply = await this.tell({ target_user_id: userId, option_type: 1, friend_source: 3 })
    if (reply.answer?.success) await this.store(userId, '')
    else showInfoToast(failureText(reply))
    return reply.answer?.success === true
  }

  /** Gives a contact a name of the user's own. False when the back end refuses; the user has been told why. */
  async rename(userId: string, name: string): Promise<boolean> {
    const question = { target_user_id: userId, option_type: 3, friend_source: 3, remark_name: name }
    const reply = await this.tell(question, renameContact)
    const isDone = reply.answer?.data !== undefined && reply.answer.success !== false
    if (isDone) await this.store(userId, name)
    else showFailToast(failureText(reply))
    return isDone
  }

  /** Makes two people each other's contacts, and tells how they stood before. Undefined when that fails. */
  async befriend(userId: string): Promise<UserShipModel | undefined> {
    const reply = await this.tell({
      target_user_id: userId,
      option_type: 1,
      friend_source: 2,
      is_toWay: true,
    })
    const ship = reply.answer?.data
    if (!ship) showFailToast(failureText(reply))
    else if (ship.targetUserIsExist !== false && !ship.isFriend) await this.store(userId, '')
    return ship
  }

  private tell(
    question: Omit<Question<typeof setRelationship.asked>, 'relationship_type'>,
    call = setRelationship,
  ) {
    return ask(call, {
      relationship_type: contact,
      remark_name: '',
      is_toWay: false,
      ...question,
    })
  }

  /** What is on the phone shows until the back end has answered, which is asked until it does. */
  private async load(pause = shortestPause): Promise<void> {
    const ownerUserId = currentUserId()
    if (ownerUserId === '') return
    try {
      await locator.find(DBManager).initCompleter
      const kept = await UserRelationshipHelper.getAllNotess(ownerUserId)
      if (this.isOver) return
      this.show(kept)
      const before = this.remarkNames
      const told = await this.fetch(ownerUserId)
      if (this.isOver) return
      if (!told) {
        this.nextTry = setTimeout(() => void this.load(Math.min(pause * 2, longestPause)), pause)
        return
      }
      if (told.length === 0) return
      // What the user has changed meanwhile may be missing there.
      if (this.remarkNames !== before) return this.load()
      this.show(told)
      await UserRelationshipHelper.upsertNotesAll(told)
    } catch (error) {
      inAppLogUtil.logError(`The private names can't be had: ${error}`)
    }
  }

  /** Undefined without an answer, nobody after a refusal. */
  private async fetch(ownerUserId: string): Promise<UserRelationship[] | undefined> {
    const { answer, status } = await ask(getRelationships, { relationship_type: contact })
    if (!answer?.success) return isAnswered({ status }) ? [] : undefined
    return (answer.data ?? []).map(
      ({ user_id = '', remark_name = '', relationship_type = contact }) =>
        new UserRelationship({
          ownerUserId,
          targetUserId: user_id,
          notesName: remark_name,
          relationship_type,
        }),
    )
  }

  /** The session may have ended while something was under way. */
  private get isOver(): boolean {
    return locator.maybeFind(ContactPersonDatabaseController) !== this
  }

  private show(relationships: readonly UserRelationship[]): void {
    runInAction(() => {
      this.remarkNames = new Map(
        relationships.map(({ targetUserId, notesName }) => [targetUserId, notesName ?? '']),
      )
    })
  }

  /** The phone only keeps it for the next start: the back end knows it already. */
  private async store(userId: string, name: string): Promise<void> {
    if (this.isOver) return
    runInAction(() => {
      this.remarkNames = new Map(this.remarkNames).set(userId, name)
    })
    try {
      await UserRelationshipHelper.upsertNotes(name, currentUserId(), userId)
    } catch (error) {
      inAppLogUtil.logError(`A private name is not kept: ${error}`)
    }
  }
}

session.owns(ContactPersonDatabaseController)
