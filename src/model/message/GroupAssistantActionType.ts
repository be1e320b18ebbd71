/** Actions of the assistant, as stored in a message's `assistant_action_type`. */
export const GroupAssistantActionType = {
  chat: 1,
  summarizesComments: 2,
  pendingTasks: 3,
  task: 4,
  confirmExecution: 5,
  cancelExecution: 6,
  noPermission: 7,
  /** A report, slides, an image or a video is ready. Follows `generateThingStart`. */
  generateThingEnd: 8,
  generateThingStart: 9,
  search: 10,
  /** The user's plan or credits aren't sufficient. */
  updateVip: 11,
  viewPendingTasks: 12,
  generateThingError: 14,
  assistant16: 16,
  templateStart: 18,
  templateEnd: 19,
  confirmed: 41,
  canceled: 42,
  guide: 9999,
} as const
