import { type Language, type PhraseKey, translate } from '../languages/translations'
import { firstSentences } from '../products/firstSentences'
import type { CaptionedImage, ProductContent } from '../products/Product'
import { removeOutline, writeReport } from '../products/writeReport'
import { faviconUrl } from './eventsToHistory'
import { ProgressBuilder } from './ProgressBuilder'
import type { ProgressPlan } from './ProgressStreams'

/** What may come between: it goes wrong, the credits don't last, the stream breaks off, or tests want to look on. */
export type SimulatedProblem = 'fail' | 'limit' | 'cut' | 'slow'

/** How the assistant goes about making a product, as its stream tells it. */
export function buildProductProgress(
  material: ProductContent,
  askerId: string,
  turn?: SimulatedProblem,
): ProgressPlan {
  const { kind, title } = material.product
  const telling = new ProgressBuilder()
  telling
    .addEvent('start_of_workflow', { workflow_name: kind }, 0)
    .addEvent('user_message', { content: title }, 0)
    .addAgent('coordinator', () =>
      telling.addEvent('handoff', { message: `handoff_to_${handoffTargets[kind]}()` }),
    )
    .addStatus(material.translate('thinking'))
    .addEvent('thinking_start')
  progressByKind[kind](telling, material)

  const { events } = telling
  const middle = Math.floor(events.length / 2)
  if (turn === 'cut') events[middle]!.isCut = true
  if (turn === 'fail' || turn === 'limit') events.length = middle
  if (turn === 'fail') telling.addEvent('error', { message: material.translate('failed') })
  if (turn === 'limit') {
    const credits = { event: 'upgrade_membership', data: { estimated_credits: 120 }, after: 0 }
    events.push({ ...credits, onlyFor: askerId })
  }
  telling.addEvent('final_session_state').addEvent('end_of_workflow', {}, 0)
  return { events, isSlow: turn === 'cut' || turn === 'slow' }
}

/** The same for a picture that is made after a template. */
export function buildTemplateProgress(name: string, photo: string, language: Language): ProgressPlan {
  const telling = new ProgressBuilder()
  const words = (phrase: PhraseKey) => translate(language, phrase)
  telling
    .addStatus(words('lookingAtPhoto'), true)
    .addContentStep(name, imagesAsMarkdown([{ caption: name, url: photo }]), 'search_image')
    .addTextStep(words('colours'), words('coloursText'))
    .addStatus(words('developing'), true)
    .addEvent('tool_call', { tool_name: 'filter', tool_input: { query: name } }, 2000)
    .addEvent('tool_call_result', { tool_name: 'filter' }, 0)
  return { events: telling.addEvent('final_session_state').events }
}

const handoffTargets = {
  research: 'deep_research',
  slides: 'ai_slides',
  picture: 'ai_design',
  film: 'ai_video',
}

const progressByKind: Record<
  keyof typeof handoffTargets,
  (telling: ProgressBuilder, material: ProductContent) => void
> = {
  research(telling, material) {
    const { product, sections, sources, findings, allImages } = material
    const topic = product.title
    const plan = {
      thought: material.translate('lookAround'),
      title: topic,
      steps: sections.map(({ heading, text }) => ({
        agent_name: 'researcher',
        title: heading,
        description: firstSentences(text),
        note: '',
      })),
    }
    telling
      .addAgent('planner', () => telling.addText(`\`\`\`json\n${JSON.stringify(plan, undefined, 1)}\n\`\`\``))
      .addContinueButton(topic, material.translate('thinking'))
      .addAgent('researcher', () => {
        telling.addText(material.translate('lookAround'))
        telling.addStatus(material.translate('searching', { topic }), true)
        telling.addEvent('tool_call', { tool_name: 'web_search', tool_input: { query: topic } }, 1800)
        telling
          .addEvent('tool_call_result', { tool_name: 'web_search' }, 0)
          .addEvent('search_urls', sourceLinks(material))
        for (const [index, { heading, text }] of sections.entries()) {
          const { title } = sources[index % sources.length]!
          telling.addStatus(material.translate('reading', { title }))
          telling
            .addContentStep(heading, sourcesAsText(material, index), 'search_web')
            .addTextStep(heading, firstSentences(text, 2))
        }
        telling
          .addStatus(material.translate('findingPictures'))
          .addContentStep(material.translate('pictures'), imagesAsMarkdown(allImages), 'search_image')
        const comparison = material.translate('comparing')
        telling
          .addEvent('tool_tag', { message: comparison })
          .addTextStep(comparison, bulletList(findings.slice(0, 3)))
          .addEvent('tool_tag', { message: comparison, type: 'fold_end' }, 0)
      })
      .addStatus(material.translate('writing'))
      .addAgent('reporter', () => telling.addText(removeOutline(writeReport(material))))
  },

  slides(telling, material) {
    const { product, sections, allImages } = material
    const plan = {
      thought: material.translate('storyThought'),
      title: product.title,
      steps: sections.map(({ heading, caption }) => ({
        title: heading,
        description: `(${caption.replace(/\.$/, '')})`,
        note: '',
      })),
    }
    telling
      .addAgent('planner', () => {
        telling.addText(material.translate('talk'))
        telling
          .addStatus(material.translate('sketching'))
          .addContentStep(material.translate('story'), JSON.stringify(plan), 'plan_schedule')
      })
      .addContinueButton(product.title, material.translate('thinking'))
      .addStatus(material.translate('findingPictures'), true)
      .addContentStep(material.translate('pictures'), imagesAsMarkdown(allImages), 'search_image')
      .addContentStep(material.translate('look'), material.translate('lookText'), 'slide_design')
    for (const [index, { heading, text }] of sections.entries()) {
      telling
        .addStatus(material.translate('page', { page: String(index * 2 + 2) }))
        .addContentStep(heading, `### ${heading}\n\n${firstSentences(text)}`, 'slide_design')
    }
    telling.addStatus(material.translate('ordering'), true)
  },

  picture(telling, material) {
    const { product, coverImage } = material
    telling
      .addAgent('coordinator', () => {
        telling
          .addStatus(material.translate('imagining'))
          .addTextStep(material.translate('idea'), material.translate('ideaText', { topic: product.title }))
      })
      .addContentStep(
        material.translate('composition'),
        material.translate('compositionText'),
        'visual_principles',
      )
      .addContinueButton(product.title, material.translate('thinking'))
      .addStatus(material.translate('painting'), true)
      .addEvent('tool_call', { tool_name: 'paint', tool_input: { query: product.title } }, 1500)
      .addEvent('tool_call_result', { tool_name: 'paint' }, 0)
      .addContentStep(material.translate('sketch'), imagesAsMarkdown([coverImage]), 'search_image')
      .addTextStep(material.translate('finishing'), material.translate('finishingText'))
  },

  film(telling, material) {
    const { product, coverImage, video } = material
    telling
      .addAgent('coordinator', () => {
        telling
          .addStatus(material.translate('scenes'))
          .addTextStep(material.translate('storyboard'), material.translate('storyboardText'))
      })
      .addContinueButton(product.title, material.translate('thinking'))
      .addStatus(material.translate('lighting'), true)
      .addContentStep(
        material.translate('stills'),
        imagesAsMarkdown([coverImage, { ...coverImage, url: video.still }]),
        'search_image',
      )
      .addStatus(material.translate('filming'), true)
      .addEvent('tool_call', { tool_name: 'film', tool_input: { query: product.title } }, 2500)
      .addEvent('tool_call_result', { tool_name: 'film' }, 0)
      .addTextStep(material.translate('cutting'), material.translate('cuttingText'))
  },
}

const bulletList = (lines: readonly string[]) => lines.map((line) => `- ${line}`).join('\n')

/** Begins with another page each time. */
const rotateSources = ({ sources }: ProductContent, first: number) =>
  sources.map((_, index) => {
    const source = sources[(first + index) % sources.length]!
    return { ...source, url: urlAtSite(source) }
  })

export const sourceLinks = (material: ProductContent) =>
  rotateSources(material, 0).map(({ title, url }) => ({ title, url, favicon: faviconUrl(url) }))

const sourcesAsText = (material: ProductContent, first: number) =>
  rotateSources(material, first)
    .map(({ title, quote, url }) => `Title: ${title}\nContent: ${quote}\nURL: ${url}`)
    .join('\n')

/** On one's own machine every site has a host of its own, which leads here all the same. */
function urlAtSite({ site, url }: ProductContent['sources'][number]): string {
  const page = new URL(url)
  if (page.hostname === 'localhost')
    page.hostname = `${site.toLowerCase().replace(/[^a-z]+/g, '-')}.localhost`
  return page.href
}

const imagesAsMarkdown = (pictures: readonly CaptionedImage[]) =>
  pictures.map(({ caption, url }) => `![${caption}](${url})`).join('\n')
