import { makeObservable, observableRef, runInAction } from 'mobx'
import { ask } from '../core/api/ask'
import type { EndpointRequest } from '../core/api/endpoint'
import { isRetryable } from '../core/api/isRetryable'
import { currentUserId } from '../core/currentUserId'
import { showFailToast, showInfoToast } from '../core/feedback/toastUtil'
import { inAppLogUtil } from '../core/inAppLogUtil'
import { locator } from '../core/ServiceLocator'
import { sessionLifecycle } from '../core/SessionLifecycle'
import { DBManager } from '../database/DBManager'
import { UserRelationship } from '../database/UserRelationship'
import { UserRelationshipHelper } from '../database/UserRelationshipHelper'
import { errorMessageFor } from '../l10n/errorMessageFor'
import type { GroupUserBean } from '../model/person/GroupUserBean'
import { getContacts, renameContact, saveContact } from '../model/person/peopleEndpoints'
import type { UserShipModel } from '../model/person/UserShipModel'

const contactRelationshipType = 1

const initialRetryDelay = 2_000
const maxRetryDelay = 60_000

/** The signed-in user's contacts, and the custom names that the user has given them. Observable. */
export class ContactPersonDatabaseController {
  /** Custom names by user id. Empty for contacts without one. */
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

  /** Undefined if the user hasn't given them a custom name. */
  remarkNameOf(userId: string | undefined): string | undefined {
    return this.remarkNames.get(userId ?? '') || undefined
  }

  /** The user's custom name for them, or else their name in the group, or else their username. */
  displayNameOf({ id, username, usernick }: Pick<GroupUserBean, 'id' | 'username' | 'usernick'>): string {
    return this.remarkNameOf(id) || usernick || username || ''
  }

  /** Returns false, after an error message, if the back end refuses. */
  async addContact(userId: string): Promise<boolean> {
    const response = await this.updateRelationship({
      target_user_id: userId,
      option_type: 1,
      friend_source: 3,
    })
    if (response.data?.success) await this.saveRemarkName(userId, '')
    else showInfoToast(errorMessageFor(response))
    return response.data?.success === true
  }

  /** Gives a contact a custom name. Returns false, after an error message, if the back end refuses. */
  async setRemarkName(userId: string, name: string): Promise<boolean> {
    const request = { target_user_id: userId, option_type: 3, friend_source: 3, remark_name: name }
    const response = await this.updateRelationship(request, renameContact)
    const isSuccess = response.data?.data !== undefined && response.data.success !== false
    if (isSuccess) await this.saveRemarkName(userId, name)
    else showFailToast(errorMessageFor(response))
    return isSuccess
  }

  /**
   * Makes both users each other's contacts, and returns what they were before. Undefined, after an error message, if
   * that fails.
   */
  async addMutualContact(userId: string): Promise<UserShipModel | undefined> {
    const response = await this.updateRelationship({
      target_user_id: userId,
      option_type: 1,
      friend_source: 2,
      is_toWay: true,
    })
    const relationship = response.data?.data
    if (!relationship) showFailToast(errorMessageFor(response))
    else if (relationship.targetUserIsExist !== false && !relationship.isFriend)
      await this.saveRemarkName(userId, '')
    return relationship
  }

  private updateRelationship(
    request: Omit<EndpointRequest<typeof saveContact.request>, 'relationship_type'>,
    endpoint = saveContact,
  ) {
    return ask(endpoint, {
      relationship_type: contactRelationshipType,
      remark_name: '',
      is_toWay: false,
      ...request,
    })
  }

  /** Shows the stored contacts until the back end responds. Retries with exponential backoff. */
  private async loadRelationships(retryDelay = initialRetryDelay): Promise<void> {
    const ownerUserId = currentUserId()
    if (ownerUserId === '') return
    try {
      await locator.find(DBManager).initCompleter
      const stored = await UserRelationshipHelper.getAllNotess(ownerUserId)
      if (this.isDisposed) return
      this.setRelationships(stored)
      const storedNames = this.remarkNames
      const fetched = await this.fetchRelationships(ownerUserId)
      if (this.isDisposed) return
      if (!fetched) {
        this.retryTimer = setTimeout(
          () => void this.loadRelationships(Math.min(retryDelay * 2, maxRetryDelay)),
          retryDelay,
        )
        return
      }
      if (fetched.length === 0) return
      // The response may lack a name that the user has changed in the meantime.
      if (this.remarkNames !== storedNames) return this.loadRelationships()
      this.setRelationships(fetched)
      await UserRelationshipHelper.upsertNotesAll(fetched)
    } catch (error) {
      inAppLogUtil.logError(`Loading the contacts failed: ${error}`)
    }
  }

  /** Undefined if there was no response, empty if the back end refused. */
  private async fetchRelationships(ownerUserId: string): Promise<UserRelationship[] | undefined> {
    const { data, status } = await ask(getContacts, {
      relationship_type: contactRelationshipType,
    })
    if (!data?.success) return isRetryable({ status }) ? undefined : []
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

  /** True after a sign-out, which can happen during a request. */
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

  /** Shows the name and stores it for the next start. The back end already has it. */
  private async saveRemarkName(userId: string, name: string): Promise<void> {
    if (this.isDisposed) return
    runInAction(() => {
      this.remarkNames = new Map(this.remarkNames).set(userId, name)
    })
    try {
      await UserRelationshipHelper.upsertNotes(name, currentUserId(), userId)
    } catch (error) {
      inAppLogUtil.logError(`Storing a contact's name failed: ${error}`)
    }
  }
}

sessionLifecycle.removeOnSignOut(ContactPersonDatabaseController)
