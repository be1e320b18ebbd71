/*
 * Lists the tables of the local database, each with the class of its rows, its indexes and what
 * happens when a new row clashes with an old one. Helpers pass the class to
 * `DBManager.collection()` and query the fields that are indexed here. A query on other fields
 * needs an index first, or a filter on the rows found, as in `ZorviInGroupHelper`.
 */
import { GameListModel } from '../model/game/GameListModel'
import { TemplateListItemModel } from '../model/template/TemplateListItemModel'
import { DraftStatusModel } from './DraftStatusModel'
import { Group } from './Group'
import { MsgEmojiAppend } from './MsgEmojiAppend'
import { NewsItem } from './NewsItem'
import { PPTPageData } from './PPTPageData'
import { FilterGameIds } from './template/FilterGameIds'
import { TemplateCategory } from './template/TemplateCategory'
import { Uploads } from './Uploads'
import { User } from './User'
import { UserRelationship } from './UserRelationship'
import { UsersGroup } from './UsersGroup'
import { ZorviInGroup } from './ZorviInGroup'

/**
 * `id` is the primary key, by which `UsersGroup.groupRowId` refers to a group. A new `Group`, for
 * example, has `missingInteger` here until it's stored.
 */
export interface Row {
  id: number
}

export type RowClass<T extends Row> = new (values?: Partial<T>) => T

/**
 * The order of fields in a compound index matters. `[userId+type+uploadTime]` yields one user's
 * photos of one type sorted by time, and `[ownerUserId+targetUserId]` also serves lookups by owner
 * alone.
 */
export interface Collection {
  /**
   * `never` as the parameter lets the list hold constructors that take different values, while
   * their rows still need a numeric `id`.
   */
  type: new (values?: never) => Row
  name: string
  /** `&` marks a unique index, `[a+b]` a compound index. */
  indexes: string
  /** Fields of the unique index in which a new row replaces an older one. Other unique indexes reject the new row. */
  replaceOnConflict?: readonly string[]
  /** Also keeps the rows in memory, for synchronous access. */
  isKeptInMemory?: true
}

/** The database schema. Changed indexes need a new version in `DBManager`. */
export const collections: readonly Collection[] = [
  { type: User, name: 'User', indexes: '&userId' },
  {
    type: UserRelationship,
    name: 'UserRelationship',
    indexes: '&[ownerUserId+targetUserId]',
    replaceOnConflict: ['ownerUserId', 'targetUserId'],
  },
  { type: Group, name: 'Group', indexes: '&groupAgoraId' },
  {
    type: UsersGroup,
    name: 'UsersGroup',
    indexes: 'userId, &[userId+groupRowId]',
    replaceOnConflict: ['userId', 'groupRowId'],
  },
  { type: MsgEmojiAppend, name: 'MsgEmojiAppend', indexes: 'messageId, [groupAgoraId+messageId]' },
  { type: PPTPageData, name: 'PPTPageData', indexes: '&pptId' },
  {
    type: NewsItem,
    name: 'NewsItem',
    indexes: '&newsId, [userId+categoryId], categoryId',
    replaceOnConflict: ['newsId'],
  },
  { type: ZorviInGroup, name: 'ZorviInGroup', indexes: 'groupId' },
  {
    type: TemplateListItemModel,
    name: 'TemplateListItemModel',
    indexes: '&templateId, code',
    replaceOnConflict: ['templateId'],
    isKeptInMemory: true,
  },
  { type: TemplateCategory, name: 'TemplateCategory', indexes: '&code' },
  {
    type: Uploads,
    name: 'Uploads',
    indexes: 'localPath, &[localFileMd5+localPath], [userId+type+uploadTime]',
    replaceOnConflict: ['localFileMd5', 'localPath'],
  },
  {
    type: DraftStatusModel,
    name: 'DraftStatusModel',
    indexes: '&draftId, userId, status',
    replaceOnConflict: ['draftId'],
    isKeptInMemory: true,
  },
  { type: FilterGameIds, name: 'FilterGameIds', indexes: '&code', replaceOnConflict: ['code'] },
  { type: GameListModel, name: 'GameListModel', indexes: '&gameId', replaceOnConflict: ['gameId'] },
]
