import { makeObservable, observableRef, runInAction } from 'mobx'
import { ask } from '../core/api/ask'
import type { EndpointRequest } from '../core/api/endpoint'
import { isFinalResponse } from '../core/api/isFinalResponse'
import { currentUserId } from '../core/currentUserId'
import { showFailToast, showInfoToast } from '../core/feedback/toastUtil'
import { inAppLogUtil } from '../core/inAppLogUtil'
import { locator } from '../core/ServiceLocator'
import { session } from '../core/Session'
import { DBManager } from '../database/DBManager'
import { UserRelationship } from '../database/UserRelationship'
import { UserRelationshipHelper } from '../database/UserRelationshipHelper'
import { errorMessageFor } from '../l10n/errorMessageFor'
import type { GroupUserBean } from '../model/person/GroupUserBean'
import { getRelationships, renameContact, setRelationship } from '../model/person/peopleCalls'
import type { UserShipModel } from '../model/person/UserShipModel'

const contactRelationshipType = 1

const initialRetryDelay = 2_000
const maxRetryDelay = 60_000

/** The people whom the signed-in user has among the contacts, and the names that the user gives them. Observable. */
export class ContactPersonDatabaseController {
  /** The user's name for each contact, by their ids; empty for those who go by their own. */
  remarkNames: ReadonlyMap<string, string> = new Map()

  private retryTimer: ReturnType<typeof setTimeout> | undefined

  constructor() {
    makeObservable(this, { remarkNames: observableRef })
  }

  onInit(): void {
    void this.loadRelationships()
  }

  onClose(): void {
    clearTimeout(this.retryTimer)
  }

  isContact(userId: string | undefined): boolean {
    return this.remarkNames.has(userId ?? '')
  }

  /** Undefined for somebody who has none. */
  remarkNameOf(userId: string | undefined): string | undefined {
    return this.remarkNames.get(userId ?? '') || undefined
  }

  /** The name to show: the user's own for them, else their name in the group, else that of their account. */
  displayNameOf({ id, username, usernick }: Pick<GroupUserBean, 'id' | 'username' | 'usernick'>): string {
    return this.remarkNameOf(id) || usernick || username || ''
  }

  /** Makes somebody a contact. False when the back end refuses; the user has been told why. */
  async addContact(userId: string): Promise<boolean> {
    const reply = await this.updateRelationship({ target_user_id: userId, option_type: 1, friend_source: 3 })
    if (reply.data?.success) await this.saveRemarkName(userId, '')
    else showInfoToast(errorMessageFor(reply))
    return reply.data?.success === true
  }

  /** Gives a contact a name of the user's own. False when the back end refuses; the user has been told why. */
  async setRemarkName(userId: string, name: string): Promise<boolean> {
    const question = { target_user_id: userId, option_type: 3, friend_source: 3, remark_name: name }
    const reply = await this.updateRelationship(question, renameContact)
    const isDone = reply.data?.data !== undefined && reply.data.success !== false
    if (isDone) await this.saveRemarkName(userId, name)
    else showFailToast(errorMessageFor(reply))
    return isDone
  }

  /** Makes two people each other's contacts, and tells how they stood before. Undefined when that fails. */
  async addMutualContact(userId: string): Promise<UserShipModel | undefined> {
    const reply = await this.updateRelationship({
      target_user_id: userId,
      option_type: 1,
      friend_source: 2,
      is_toWay: true,
    })
    const ship = reply.data?.data
    if (!ship) showFailToast(errorMessageFor(reply))
    else if (ship.targetUserIsExist !== false && !ship.isFriend) await this.saveRemarkName(userId, '')
    return ship
  }

  private updateRelationship(
    question: Omit<EndpointRequest<typeof setRelationship.request>, 'relationship_type'>,
    call = setRelationship,
  ) {
    return ask(call, {
      relationship_type: contactRelationshipType,
      remark_name: '',
      is_toWay: false,
      ...question,
    })
  }

  /** What is on the phone shows until the back end has answered, which is asked until it does. */
  private async loadRelationships(pause = initialRetryDelay): Promise<void> {
    const ownerUserId = currentUserId()
    if (ownerUserId === '') return
    try {
      await locator.find(DBManager).initCompleter
      const kept = await UserRelationshipHelper.getAllNotess(ownerUserId)
      if (this.isDisposed) return
      this.setRelationships(kept)
      const before = this.remarkNames
      const told = await this.fetchRelationships(ownerUserId)
      if (this.isDisposed) return
      if (!told) {
        this.retryTimer = setTimeout(
          () => void this.loadRelationships(Math.min(pause * 2, maxRetryDelay)),
          pause,
        )
        return
      }
      if (told.length === 0) return
      // What the user has changed meanwhile may be missing there.
      if (this.remarkNames !== before) return this.loadRelationships()
      this.setRelationships(told)
      await UserRelationshipHelper.upsertNotesAll(told)
    } catch (error) {
      inAppLogUtil.logError(`The private names can't be had: ${error}`)
    }
  }

  /** Undefined without an answer, nobody after a refusal. */
  private async fetchRelationships(ownerUserId: string): Promise<UserRelationship[] | undefined> {
    const { data, status } = await ask(getRelationships, {
      relationship_type: contactRelationshipType,
    })
    if (!data?.success) return isFinalResponse({ status }) ? [] : undefined
    return (data.data ?? []).map(
      ({ user_id = '', remark_name = '', relationship_type = contactRelationshipType }) =>
        new UserRelationship({
          ownerUserId,
          targetUserId: user_id,
          notesName: remark_name,
          relationship_type,
        }),
    )
  }

  /** The session may have ended while something was under way. */
  private get isDisposed(): boolean {
    return locator.maybeFind(ContactPersonDatabaseController) !== this
  }

  private setRelationships(relationships: readonly UserRelationship[]): void {
    runInAction(() => {
      this.remarkNames = new Map(
        relationships.map(({ targetUserId, notesName }) => [targetUserId, notesName ?? '']),
      )
    })
  }

  /** The phone only keeps it for the next start: the back end knows it already. */
  private async saveRemarkName(userId: string, name: string): Promise<void> {
    if (this.isDisposed) return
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

session.removeOnSignOut(ContactPersonDatabaseController)
