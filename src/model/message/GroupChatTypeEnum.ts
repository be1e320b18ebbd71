/** Kinds of conversations: `zovriGroup` is the user's own with the assistant. */
export type GroupChatTypeEnum = 'ordinaryGroup' | 'zovriGroup' | 'gameGroup'
