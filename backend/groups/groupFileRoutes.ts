/*
 * Keeps a list of the files that the assistant made in each group, and serves it. Every incoming
 * message is checked for a finished result; if it holds one, a record is stored under the
 * message's id, and recalling the message deletes that record. Requests read the stored records
 * and don't search the messages again.
 */
import { randomUUID } from 'node:crypto'
import { parseJsonObject } from '../../src/core/json/Codec'
import { FileKind, type GroupChatFile } from '../../src/model/group/GroupChatFile'
import { getGroupFiles } from '../../src/model/group/settingEndpoints'
import { GroupAssistantActionType } from '../../src/model/message/GroupAssistantActionType'
import { SearchType } from '../../src/model/product/SearchType'
import type { Backend } from '../Backend'
import { serve } from '../serve'
import { GroupMembership } from './GroupMembership'
import type { MessagePayload } from './MessagePayload'

/**
 * Other modes count as a web page, unless the result says that it is an image or video.
 */
const kindByMode: Record<number, number> = {
  [SearchType.aiSlides]: FileKind.slides,
  [SearchType.research]: FileKind.report,
}

/** Lists the files that the assistant has created in a group. Records them when they are posted. */
export function groupFileRoutes(backend: Backend): void {
  const { groups, groupMessages, messaging, store } = backend
  const files = store.collection<GroupChatFile>('groups.files')
  const membership = new GroupMembership(backend)

  messaging.onMessage((message) => {
    const group = groups.byImId(message.groupId)
    const payload = groupMessages.parsePayload(message)
    const generatedFile = generatedFileIn(payload)
    // Skips messages of unknown groups and those without a finished file, which are the ordinary
    // case.
    if (!group || !generatedFile) return
    const { id } = message
    const now = new Date(message.time).toISOString()
    // With the message id as key, handling a message twice overwrites its record instead of adding
    // another, and the recall handler below can find it.
    files.put(id, {
      id,
      group_id: group.id,
      user_id: String(payload.executor_id ?? ''),
      object_type: 1,
      artifact_index: 0,
      created_at: now,
      updated_at: now,
      is_deleted: false,
      ...generatedFile,
    })
  })

  groupMessages.onRecall(({ id }) => files.delete(id))

  serve(backend, getGroupFiles, ({ group_id }, user) => {
    const group = membership.requireGroup(user, groups.byId(group_id))
    const groupFiles = files.all().filter((file) => file.group_id === group.id)
    // The filter has made a new array, so reversing it in place doesn't touch the stored order.
    return { success: true, files: groupFiles.reverse() }
  })
}

type GeneratedFile = Pick<GroupChatFile, 'object_id' | 'title' | 'artifact_url' | 'cover' | 'icon_type'>

/**
 * Two kinds of messages announce a file: template results carry it in the payload, other products
 * as JSON in the content. Everything else gives undefined.
 */
function generatedFileIn({
  assistant_action_type: action,
  content,
  payload,
}: MessagePayload): GeneratedFile | undefined {
  if (action === GroupAssistantActionType.templateEnd) return templateResultIn(payload)
  const product = action === GroupAssistantActionType.generateThingEnd ? parseJsonObject(content) : undefined
  if (!product) return undefined
  const { conversation_id, title, link_url, cover, mode, vtype } = product
  // A missing vtype becomes the text 'undefined', which matches neither key, so the mode decides
  // next. A result with the research mode and no vtype becomes a report.
  const mediaKind = { image: FileKind.image, video: FileKind.video }[String(vtype)]
  return {
    object_id: String(conversation_id),
    title: String(title),
    artifact_url: String(link_url),
    cover: String(cover ?? ''),
    icon_type: mediaKind ?? kindByMode[Number(mode)] ?? FileKind.webPage,
  }
}

function templateResultIn(payload: MessagePayload['payload']): GeneratedFile | undefined {
  const output = payload?.output_params as
    | Record<'generated_images' | 'generated_videos', { result?: { uri?: string; first_frame?: string } }[]>
    | undefined
  // Only the first result of each kind counts, and a video goes before an image.
  const [video, image] = [output?.generated_videos?.[0]?.result, output?.generated_images?.[0]?.result]
  const uri = video?.uri ?? image?.uri
  if (!uri) return undefined
  // Template results get a random id, as no conversation id is read from them.
  return {
    object_id: randomUUID(),
    title: String(payload?.template_name ?? ''),
    artifact_url: uri,
    cover: video?.first_frame ?? '',
    icon_type: video ? FileKind.video : FileKind.image,
  }
}
