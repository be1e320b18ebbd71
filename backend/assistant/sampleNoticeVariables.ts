import type { NoticeWithText } from '../../src/model/message/noticeText'
import type { User } from '../groups/MessagePayload'

/** Sample variables for every notice whose text is in the app. */
export function sampleNoticeVariables({
  id,
  username,
}: User): Record<NoticeWithText, Record<string, unknown>> {
  const asker = { dto_user_id: id, username, user_name: username }
  const otherUser = { dto_user_id: '', username: 'Ben', user_name: 'Ben' }
  return {
    task_completed_successfully: {},
    voice_call_started: { username },
    voice_call_ended: {},
    research_task_limit_reached: {},
    slides_task_limit_reached: {},
    design_task_limit_reached: {},
    no_permission_message: {},
    group_rename: { username },
    group_renamed: { ...otherUser, new_name: 'Lisbon in May' },
    task_execution_failed: {},
    view_pending_tasks: { total: '3' },
    delete_pending_tasks: { remaining_count: '2' },
    createdGroup: {},
    game_start: {},
    game_finished: {},
    official_group: otherUser,
    zorvi_updated: {},
    create_group_success: asker,
    new_filters_delivered: {},
    game_transition: {},
    add_members_self: { ...otherUser, jointype: 'qr_code' },
    joinedGroup: {},
    executing_task: { username },
    complete_task: { username, task_type: 'research' },
    add_members: { ...otherUser, user_names: ['Chloe', 'Dan'] },
    transfer_group_owner: asker,
    message_recall: otherUser,
    pending_tasks_empty: {},
    welcome_to_zorvi: {},
    error_message: {},
    bind_phone_number_before_using: {},
    task_execution_limit: {
      user_name: username,
      slides_remaining_count: 0,
      slides_plan_count: 1,
      research_remaining_count: 2,
      research_plan_count: 1,
      payload: { task_items: [{ id: '1', item_index: 1, title: 'Compare night trains', plan_count: 1 }] },
    },
    game_error: {},
  }
}
