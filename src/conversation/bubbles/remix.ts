import type { GroupChatPlayloadModel } from '../../model/message/GroupChatPlayloadModel'
import type { TemplateListItemModel } from '../../model/template/TemplateListItemModel'
import type { References } from '../../model/template/TemplateParams'
import { multiPhotoPickerPage } from '../../ui/pages'
import type { MessageInputController } from '../composer/MessageInputController'

/** Lets the user pick photos for a template, and writes the request to the assistant into the composer. */
export function remix(composer: MessageInputController, payload: GroupChatPlayloadModel = {}): void {
  const { template_dict: template, template_name } = payload
  const samplePhotos = getSamplePhotos(template)
  void multiPhotoPickerPage.open({
    maxCount: samplePhotos.length || 1,
    initialImages: samplePhotos,
    onSelected(paths) {
      if (paths.length === 0) return
      composer.attachPhotos(paths)
      composer.mentionAssistant()
      composer.insertText(template_name ?? template?.name ?? '')
    },
  })
}

/** Returns a sample of each photo that a template needs, or none if it doesn't require any. */
export function getSamplePhotos(template: TemplateListItemModel | undefined): string[] {
  const references = getReferences(template) ?? []
  if (!references.some(({ required }) => required === 'True')) return []
  return references
    .filter(({ required }) => required !== 'False')
    .map(({ uri, thumbnailUri }) => [uri, thumbnailUri].find((url) => url?.includes('http')) ?? '')
}

function getReferences(template: TemplateListItemModel | undefined): References[] | undefined {
  if (template?.workflowCode === 'generate_video') return template.videoParams?.references
  if (template?.workflowCode === 'generate_animate_video') return template.animateVideoParams?.references
  return template?.imageParams?.references
}
