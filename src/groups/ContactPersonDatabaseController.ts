import { ApiProvider } from '../core/ApiProvider'
import { currentUserId } from '../core/currentUserId'
import { showInfoToast } from '../core/feedback/toastUtil'
import { inAppLogUtil } from '../core/inAppLogUtil'
import { JsonFields } from '../core/json/JsonFields'
import { locator } from '../core/ServiceLocator'
import { session } from '../core/Session'
import { DBManager } from '../database/DBManager'
import { UserRelationship } from '../database/UserRelationship'
import { UserRelationshipHelper } from '../database/UserRelationshipHelper'
import { UserShipModel } from '../model/person/UserShipModel'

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
    const { status, body } = await locator
      .find(ApiProvider)
      .post('/api/group_chat/get_user_relationship', { relationship_type: contact })
    if (status !== 200 || body?.success !== true || ownerUserId !== currentUserId()) return
    const relationships = (new JsonFields(body).list('data') ?? []).map((item) => {
      const fields = new JsonFields(item)
      return new UserRelationship({
        ownerUserId,
        targetUserId: fields.text('user_id') ?? '',
        notesName: fields.text('remark_name') ?? '',
        relationship_type: fields.integer('relationship_type') ?? contact,
      })
    })
    if (relationships.length === 0) return
    this.show(relationships)
    await locator.find(DBManager).initCompleter
    await UserRelationshipHelper.upsertNotesAll(relationships)
  }

  /** Undefined when the back end refuses. Storing the name on the phone is up to the caller. */
  async setContactPersonRemarkName(change: ContactChange): Promise<UserShipModel | undefined> {
    const { status, body } = await this.post(change)
    return status === 200 ? UserShipModel.fromJson(body?.data) : undefined
  }

  /** Makes somebody a contact. When the back end refuses, the user is told why. */
  async setUserRelationShip(targetUserId: string): Promise<boolean> {
    const { status, body } = await this.post({
      targetUserId,
      remarkName: '',
      optionType: 1,
      friendSource: 3,
    })
    if (status !== 200) return false
    if (body?.success !== true && typeof body?.message === 'string') showInfoToast(body.message)
    return body?.success === true
  }

  private post({ targetUserId, remarkName, optionType, friendSource, isTwoWay = false }: ContactChange) {
    return locator.find(ApiProvider).post('/api/group_chat/set_user_relationship', {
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
