/*
 * Plans the progress for a new product or an edited photo as a complete list of timed events;
 * nothing is sent from here. For a product, the opening events come first, then the entry for its
 * kind appends its own steps to the same ProgressBuilder, and finally the list is altered for a
 * simulated problem and closed. Because the steps share that one builder, the order of calls is
 * the order on the stream. ProgressStreams.start takes the resulting plan and streams it according
 * to the delays. The helpers at the end turn sources, findings and pictures into the text that
 * events carry.
 */
import { type Language, type PhraseKey, translate } from '../languages/translations'
import { firstSentences } from '../products/firstSentences'
import type { CaptionedImage, ProductContent } from '../products/Product'
import { removeSlideOutline, writeReport } from '../products/writeReport'
import { faviconUrl } from './eventsToHistory'
import { ProgressBuilder } from './ProgressBuilder'
import type { ProgressPlan } from './ProgressStreams'

/** Problems to simulate: failure, too few credits, a lost connection, or real delays even if the settings skip them. */
export type SimulatedProblem = 'fail' | 'limit' | 'cut' | 'slow'

/** Builds the progress events for making a product. */
export function buildProductProgress(
  content: ProductContent,
  askerId: string,
  problem?: SimulatedProblem,
): ProgressPlan {
  const { kind, title } = content.product
  const progress = new ProgressBuilder()
  progress
    .addEvent('start_of_workflow', { workflow_name: kind }, 0)
    .addEvent('user_message', { content: title }, 0)
    .addAgent('coordinator', () =>
      progress.addEvent('handoff', { message: `handoff_to_${handoffTargets[kind]}()` }),
    )
    .addStatus(content.translate('thinking'))
    .addEvent('thinking_start')
  // Has to run before the problem is applied, because the middle is taken from the events that
  // exist by then.
  progressByKind[kind](progress, content)

  // This is the builder's own array, not a copy, so the changes below and later addEvent calls act
  // on the same list.
  const { events } = progress
  // Nine opening events exist for each kind, so the middle is at least index 4 and the event there
  // exists. With 41 events it is 20: a cut marks the 21st event, while failure and limit keep the
  // first 20.
  const middle = Math.floor(events.length / 2)
  // Only clients already waiting for this event are disconnected. A client that reconnects once it
  // is due reads past it and gets the rest.
  if (problem === 'cut') events[middle]!.isCut = true
  if (problem === 'fail' || problem === 'limit') events.length = middle
  if (problem === 'fail') progress.addEvent('error', { message: content.translate('failed') })
  if (problem === 'limit') {
    const credits = { event: 'upgrade_membership', data: { estimated_credits: 120 }, after: 0 }
    // Pushed directly because addEvent can't set `onlyFor`. Streams of other users skip this
    // event, and its delay of 0 doesn't shift what follows.
    events.push({ ...credits, onlyFor: askerId })
  }
  // Added after the truncation, which would otherwise remove them, so that failed and limited
  // plans end with these two events as well.
  progress.addEvent('final_session_state').addEvent('end_of_workflow', {}, 0)
  // A cut needs real delays: if they were all 0, each event would be due at once, no client would
  // wait for the marked one, and the connection would hold.
  return { events, isSlow: problem === 'cut' || problem === 'slow' }
}

/** Builds the progress events for editing a photo with a template. */
export function buildPhotoTemplateProgress(name: string, photo: string, language: Language): ProgressPlan {
  const progress = new ProgressBuilder()
  const translatePhrase = (phrase: PhraseKey) => translate(language, phrase)
  progress
    .addStatus(translatePhrase('lookingAtPhoto'), { isStep: true })
    .addContentStep(name, imagesAsMarkdown([{ caption: name, url: photo }]), 'search_image')
    .addTextStep(translatePhrase('colours'), translatePhrase('coloursText'))
    .addStatus(translatePhrase('developing'), { isStep: true })
    .addEvent('tool_call', { tool_name: 'filter', tool_input: { query: name } }, 2000)
    .addEvent('tool_call_result', { tool_name: 'filter' }, 0)
  // The fixed delays add up to 4300 ms (400 + 1100 + 400 + 2000 + 0 + 400), plus 90 ms for each
  // chunk of the colours text, unless the settings skip them.
  return { events: progress.addEvent('final_session_state').events }
}

/**
 * Names used in the handoff message: `slides` gives `handoff_to_ai_slides()`. The keys also type
 * `progressByKind`, so a kind added here doesn't compile until it has an entry there.
 */
const handoffTargets = {
  research: 'deep_research',
  slides: 'ai_slides',
  picture: 'ai_design',
  film: 'ai_video',
}

const progressByKind: Record<
  keyof typeof handoffTargets,
  (progress: ProgressBuilder, content: ProductContent) => void
> = {
  research(progress, content) {
    const { product, sections, sources, findings, allImages } = content
    const topic = product.title
    const plan = {
      thought: content.translate('lookAround'),
      title: topic,
      steps: sections.map(({ heading, text }) => ({
        agent_name: 'researcher',
        title: heading,
        description: firstSentences(text),
        note: '',
      })),
    }
    // Agents get their content through callbacks, which addAgent runs between its start and end
    // events. Calling addText while building the arguments would put the text before the agent's
    // start.
    progress
      .addAgent('planner', () =>
        progress.addText(`\`\`\`json\n${JSON.stringify(plan, undefined, 1)}\n\`\`\``),
      )
      .addContinueButton(topic, content.translate('thinking'))
      .addAgent('researcher', () => {
        progress.addText(content.translate('lookAround'))
        progress.addStatus(content.translate('searching', { topic }), { isStep: true })
        progress.addEvent('tool_call', { tool_name: 'web_search', tool_input: { query: topic } }, 1800)
        progress
          .addEvent('tool_call_result', { tool_name: 'web_search' }, 0)
          .addEvent('search_urls', sourceLinks(content))
        for (const [index, { heading, text }] of sections.entries()) {
          // Wraps around when there are more sections than sources: with 3 sources, the fourth
          // section names the first one again. The content step below lists this same source
          // first. Sections need at least one source, or this destructuring throws.
          const { title } = sources[index % sources.length]!
          progress.addStatus(content.translate('reading', { title }))
          progress
            .addContentStep(heading, sourcesAsText(content, index), 'search_web')
            .addTextStep(heading, firstSentences(text, 2))
        }
        progress
          .addStatus(content.translate('findingPictures'))
          .addContentStep(content.translate('pictures'), imagesAsMarkdown(allImages), 'search_image')
        // Opening tag, step title and closing tag share this text. Without findings, the text step
        // adds no event, and the two tags follow each other directly.
        const comparison = content.translate('comparing')
        progress
          .addEvent('tool_tag', { message: comparison })
          .addTextStep(comparison, bulletList(findings.slice(0, 3)))
          .addEvent('tool_tag', { message: comparison, type: 'fold_end' }, 0)
      })
      .addStatus(content.translate('writing'))
      .addAgent('reporter', () => progress.addText(removeSlideOutline(writeReport(content))))
  },

  slides(progress, content) {
    const { product, sections, allImages } = content
    // Unlike the research plan, which is streamed as text, this one is sent whole in a single
    // `plan_schedule` event. A caption such as `Early days.` becomes `(Early days)`.
    const plan = {
      thought: content.translate('storyThought'),
      title: product.title,
      steps: sections.map(({ heading, caption }) => ({
        title: heading,
        description: `(${caption.replace(/\.$/, '')})`,
        note: '',
      })),
    }
    progress
      .addAgent('planner', () => {
        progress.addText(content.translate('talk'))
        progress
          .addStatus(content.translate('sketching'))
          .addContentStep(content.translate('story'), JSON.stringify(plan), 'plan_schedule')
      })
      .addContinueButton(product.title, content.translate('thinking'))
      .addStatus(content.translate('findingPictures'), { isStep: true })
      .addContentStep(content.translate('pictures'), imagesAsMarkdown(allImages), 'search_image')
      .addContentStep(content.translate('look'), content.translate('lookText'), 'slide_design')
    for (const [index, { heading, text }] of sections.entries()) {
      // Sections are shown as pages 2, 4, 6 and so on. These statuses don't start a step, so they
      // belong to the one for finding pictures.
      progress
        .addStatus(content.translate('page', { page: String(index * 2 + 2) }))
        .addContentStep(heading, `### ${heading}\n\n${firstSentences(text)}`, 'slide_design')
    }
    progress.addStatus(content.translate('ordering'), { isStep: true })
  },

  picture(progress, content) {
    const { product, coverImage } = content
    // This is the second run of the coordinator in the plan, after the handoff, and both have the
    // id `coordinator_1`.
    progress
      .addAgent('coordinator', () => {
        progress
          .addStatus(content.translate('imagining'))
          .addTextStep(content.translate('idea'), content.translate('ideaText', { topic: product.title }))
      })
      .addContentStep(
        content.translate('composition'),
        content.translate('compositionText'),
        'visual_principles',
      )
      .addContinueButton(product.title, content.translate('thinking'))
      .addStatus(content.translate('painting'), { isStep: true })
      .addEvent('tool_call', { tool_name: 'paint', tool_input: { query: product.title } }, 1500)
      .addEvent('tool_call_result', { tool_name: 'paint' }, 0)
      .addContentStep(content.translate('sketch'), imagesAsMarkdown([coverImage]), 'search_image')
      .addTextStep(content.translate('finishing'), content.translate('finishingText'))
  },

  film(progress, content) {
    // Both stills carry the cover's caption, since only the URL is replaced in the copy.
    const { product, coverImage, video } = content
    progress
      .addAgent('coordinator', () => {
        progress
          .addStatus(content.translate('scenes'))
          .addTextStep(content.translate('storyboard'), content.translate('storyboardText'))
      })
      .addContinueButton(product.title, content.translate('thinking'))
      .addStatus(content.translate('lighting'), { isStep: true })
      .addContentStep(
        content.translate('stills'),
        imagesAsMarkdown([coverImage, { ...coverImage, url: video.still }]),
        'search_image',
      )
      .addStatus(content.translate('filming'), { isStep: true })
      .addEvent('tool_call', { tool_name: 'film', tool_input: { query: product.title } }, 2500)
      .addEvent('tool_call_result', { tool_name: 'film' }, 0)
      .addTextStep(content.translate('cutting'), content.translate('cuttingText'))
  },
}

const bulletList = (lines: readonly string[]) => lines.map((line) => `- ${line}`).join('\n')

/** Lists all sources, beginning with number `first`, so that each section starts with a different one. */
const rotateSources = ({ sources }: ProductContent, first: number) =>
  sources.map((_, index) => {
    // With sources A, B, C and `first` 4, the order is B, C, A. The spread makes a copy, so the
    // content keeps its original URLs.
    const source = sources[(first + index) % sources.length]!
    return { ...source, url: urlAtSite(source) }
  })

export const sourceLinks = (content: ProductContent) =>
  rotateSources(content, 0).map(({ title, url }) => ({ title, url, favicon: faviconUrl(url) }))

/**
 * Joined into one string because addContentStep takes text, not a list.
 */
const sourcesAsText = (content: ProductContent, first: number) =>
  rotateSources(content, first)
    .map(({ title, quote, url }) => `Title: ${title}\nContent: ${quote}\nURL: ${url}`)
    .join('\n')

/** On localhost, each source gets its own subdomain, so that they look like different sites. */
function urlAtSite({ site, url }: ProductContent['sources'][number]): string {
  // Throws unless the URL is absolute. Changing the host name below keeps port and path, so
  // `Garden Notes` becomes `garden-notes.localhost` on the same port.
  const page = new URL(url)
  if (page.hostname === 'localhost')
    page.hostname = `${site.toLowerCase().replace(/[^a-z]+/g, '-')}.localhost`
  return page.href
}

/**
 * Without pictures this is an empty string, but addContentStep still adds its event, whereas
 * addTextStep would add none.
 */
const imagesAsMarkdown = (pictures: readonly CaptionedImage[]) =>
  pictures.map(({ caption, url }) => `![${caption}](${url})`).join('\n')
