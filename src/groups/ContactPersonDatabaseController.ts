import { ask } from '../core/api/ask'
import { currentUserId } from '../core/currentUserId'
import { showInfoToast } from '../core/feedback/toastUtil'
import { inAppLogUtil } from '../core/inAppLogUtil'
import { locator } from '../core/ServiceLocator'
import { session } from '../core/Session'
import { DBManager } from '../database/DBManager'
import { UserRelationship } from '../database/UserRelationship'
import { UserRelationshipHelper } from '../database/UserRelationshipHelper'
import { getRelationships, setRelationship } from '../model/person/peopleCalls'
import type { UserShipModel } from '../model/person/UserShipModel'

const contact = 1

/** What the back end is told about somebody. Its numbers are its own; each caller has its pair. */
export interface ContactChange {
  targetUserId: string
  remarkName: string
  optionType: number
  friendSource: number
  isTwoWay?: boolean
}

/** The people whom the signed-in user has among the contacts, and the names that the user gives them. */
export class ContactPersonDatabaseController {
  private relationships: readonly UserRelationship[] = []
  private remarkNames = new Map<string, string>()

  onInit(): void {
    void this.load()
  }

  get userRelationships(): readonly UserRelationship[] {
    return this.relationships
  }

  /** Undefined for somebody who has none. */
  remarkNameOf(userId: string | undefined): string | undefined {
    return this.remarkNames.get(userId ?? '')
  }

  /** Reads the stored contacts again; call it after storing one. */
  async queryAllStoredNotes(userId = currentUserId()): Promise<void> {
    if (userId === '') return
    await locator.find(DBManager).initCompleter
    this.show(await UserRelationshipHelper.getAllNotess(userId))
  }

  /** Fetches the contacts from the back end. Those that it doesn't know stay stored. */
  async getContactPersonRemarkName(): Promise<void> {
    const ownerUserId = currentUserId()
    if (ownerUserId === '') return
    const { answer } = await ask(getRelationships, { relationship_type: contact })
    if (!answer?.success || ownerUserId !== currentUserId()) return
    const relationships = (answer.data ?? []).map(
      ({ user_id = '', remark_name = '', relationship_type = contact }) =>
        new UserRelationship({
          ownerUserId,
          targetUserId: user_id,
          notesName: remark_name,
          relationship_type,
        }),
    )
    if (relationships.length === 0) return
    this.show(relationships)
    await locator.find(DBManager).initCompleter
    await UserRelationshipHelper.upsertNotesAll(relationships)
  }

  /** Undefined when the back end refuses. Storing the name on the phone is up to the caller. */
  async setContactPersonRemarkName(change: ContactChange): Promise<UserShipModel | undefined> {
    return (await this.post(change)).answer?.data
  }

  /** Makes somebody a contact. When the back end refuses, the user is told why. */
  async setUserRelationShip(targetUserId: string): Promise<boolean> {
    const { answer } = await this.post({
      targetUserId,
      remarkName: '',
      optionType: 1,
      friendSource: 3,
    })
    if (!answer) return false
    if (!answer.success && answer.message !== undefined) showInfoToast(answer.message)
    return answer.success === true
  }

  private post({ targetUserId, remarkName, optionType, friendSource, isTwoWay = false }: ContactChange) {
    return ask(setRelationship, {
      target_user_id: targetUserId,
      relationship_type: contact,
      option_type: optionType,
      friend_source: friendSource,
      remark_name: remarkName,
      is_toWay: isTwoWay,
    })
  }

  private async load(): Promise<void> {
    try {
      await this.queryAllStoredNotes()
      await this.getContactPersonRemarkName()
    } catch (error) {
      inAppLogUtil.logError(`获取备注名称失败: ${error}`)
    }
  }

  private show(relationships: readonly UserRelationship[]): void {
    this.relationships = relationships
    this.remarkNames = new Map(
      relationships.flatMap(({ targetUserId, notesName }) => (notesName ? [[targetUserId, notesName]] : [])),
    )
  }
}

session.owns(ContactPersonDatabaseController)
