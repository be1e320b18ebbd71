import type { GroupChatPlayloadModel } from '../../model/message/GroupChatPlayloadModel'
import type { TemplateListItemModel } from '../../model/template/TemplateListItemModel'
import type { References } from '../../model/template/TemplateParams'
import { imagePickerPage } from '../../ui/pages'
import type { MessageInputController } from '../composer/MessageInputController'

/** Lets the user fill a template with photos of their own, and writes the request for the assistant. */
export function remix(composer: MessageInputController, payload: GroupChatPlayloadModel = {}): void {
  const { template_dict: template, template_name } = payload
  const places = getSamplePhotos(template)
  void imagePickerPage.open({
    maxCount: places.length || 1,
    initialImages: places,
    onSelected(paths) {
      if (paths.length === 0) return
      composer.attachPhotos(paths)
      composer.mentionAssistant()
      composer.insertText(template_name ?? template?.name ?? '')
    },
  })
}

/** The sample of each photo that a template takes; none when it asks for no particular ones. */
export function getSamplePhotos(template: TemplateListItemModel | undefined): string[] {
  const places = getReferences(template) ?? []
  if (!places.some(({ required }) => required === 'True')) return []
  return places
    .filter(({ required }) => required !== 'False')
    .map(({ uri, thumbnailUri }) => [uri, thumbnailUri].find((url) => url?.includes('http')) ?? '')
}

function getReferences(template: TemplateListItemModel | undefined): References[] | undefined {
  if (template?.workflowCode === 'generate_video') return template.videoParams?.references
  if (template?.workflowCode === 'generate_animate_video') return template.animateVideoParams?.references
  return template?.imageParams?.references
}
