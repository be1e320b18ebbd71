/** What the user had attached to a request, as the history of its answer keeps it. */
export type DocModel = ChatDocModel | DocNewsModel | DocTemplateModel

/** A group chat. */
export interface ChatDocModel {
  message_model: Record<string, unknown>[]
  /** The messaging service's id of the group. */
  agora_id: string
  id: string
  title: string
  mime_type: 'chat'
  /** The group's picture. */
  url: string
  /** The user's own chat with the assistant. */
  zorvi: boolean
  /** 0 a chat of two, 1 a group, 2 a room. */
  type: 0 | 1 | 2
}

export interface DocNewsModel {
  id: string
  title: string
  mime_type: 'news'
  url: string
  newsId: string
  categoryId: string
}

export interface DocTemplateModel {
  template_id: string | null
  template_thumbnail: string
  mime_type: 'template'
}
