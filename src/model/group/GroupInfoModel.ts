import { JsonFields } from '../../core/json/JsonFields'

/** The group behind the code of an invitation. */
export interface GroupInfoModel {
  success?: boolean
  group_name?: string
  /** 10 is a game. */
  group_type?: number
  /** "missing" for a group that was disbanded. */
  code?: string
  is_in_group?: boolean
  /** The messaging service's id of the group. */
  third_chat_group_id?: string
  /** The group from which a game was started. */
  parent_third_chat_group_id?: string
  parent_group_name?: string
}

export const GroupInfoModel = {
  fromJson(json: unknown): GroupInfoModel {
    const fields = new JsonFields(json)
    return {
      success: fields.flag('success'),
      group_name: fields.text('group_name'),
      group_type: fields.integer('group_type'),
      code: fields.text('code'),
      is_in_group: fields.flag('is_in_group'),
      third_chat_group_id: fields.text('third_chat_group_id'),
      parent_third_chat_group_id: fields.text('parent_third_chat_group_id'),
      parent_group_name: fields.text('parent_group_name'),
    }
  },
}
