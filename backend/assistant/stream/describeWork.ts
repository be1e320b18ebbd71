import type { Material, Picture } from '../products/Product'
import { writeReport } from '../products/writeReport'
import { faviconOf } from './dialogueOf'
import { Telling } from './Telling'
import type { Plan } from './Works'

/** What may come between: it goes wrong, the credits don't last, the stream breaks off, or tests want to look on. */
export type Turn = 'fail' | 'limit' | 'cut' | 'slow'

/** How the assistant goes about making a product, as its stream tells it. */
export function describeWork(material: Material, askerId: string, turn?: Turn): Plan {
  const { kind, title } = material.product
  const telling = new Telling()
  telling
    .tell('start_of_workflow', { workflow_name: kind }, 0)
    .tell('user_message', { content: title }, 0)
    .agent('coordinator', () => telling.tell('handoff', { message: `handoff_to_${handoffs[kind]}()` }))
    .doing('Thinking about your question…')
    .tell('thinking_start')
  works[kind](telling, material)

  const { events } = telling
  const middle = Math.floor(events.length / 2)
  if (turn === 'cut') events[middle]!.isCut = true
  if (turn === 'fail' || turn === 'limit') events.length = middle
  if (turn === 'fail')
    telling.tell('error', { message: 'Something went wrong on the way. Please ask me again.' })
  if (turn === 'limit') {
    const credits = { event: 'upgrade_membership', data: { estimated_credits: 120 }, after: 0 }
    events.push({ ...credits, onlyFor: askerId })
  }
  telling.tell('final_session_state').tell('end_of_workflow', {}, 0)
  return { events, isSlow: turn === 'cut' || turn === 'slow' }
}

/** The same for a picture that is made after a template. */
export function describeTemplate(name: string, origin: string): Plan {
  const telling = new Telling()
  const picture = { caption: name, url: `${origin}/files/assistant/mountains.webp` }
  telling
    .doing('Looking at the template', true)
    .fold(name, asImages([picture]), 'search_image')
    .doing('Measuring the light', true)
    .note('Colours', 'Warm in the light, a little blue in the shadows, skin as it is.')
    .doing('Developing the picture', true)
    .tell('tool_call', { tool_name: 'filter', tool_input: { query: name } }, 2000)
    .tell('tool_call_result', { tool_name: 'filter' }, 0)
  return { events: telling.tell('final_session_state').events }
}

const handoffs = { research: 'deep_research', slides: 'ai_slides', picture: 'ai_design', film: 'ai_video' }

const works: Record<keyof typeof handoffs, (telling: Telling, material: Material) => void> = {
  research(telling, material) {
    const { product, sections, sources, findings, pictures } = material
    const plan = {
      thought: `People who ask about ${product.title} want to decide something, not to read everything.`,
      title: product.title,
      steps: sections.map(({ heading, text }) => ({
        agent_name: 'researcher',
        title: heading,
        description: firstSentence(text),
        note: '',
      })),
    }
    telling
      .agent('planner', () => telling.say(`\`\`\`json\n${JSON.stringify(plan, undefined, 1)}\n\`\`\``))
      .tell('go_button', { text: 'Start the research' })
      .agent('researcher', () => {
        telling.say(`${sections.length} questions to answer, and ${sources.length} good places to begin.`)
        telling.doing(`Searching the web for “${product.title}”`, true)
        telling.tell('tool_call', { tool_name: 'web_search', tool_input: { query: product.title } }, 1800)
        telling
          .tell('tool_call_result', { tool_name: 'web_search' }, 0)
          .tell('search_urls', asLinks(material))
        for (const [index, { heading, text }] of sections.entries()) {
          const source = sources[index % sources.length]!
          telling.doing(`Reading “${source.title}”`)
          telling.fold(heading, asPages(material, index), 'search_web').note(heading, sentences(text, 2))
        }
        telling
          .doing('Looking for pictures')
          .fold('Pictures for the report', asImages(pictures), 'search_image')
        const comparison = 'Comparing what the sources say'
        telling
          .tell('tool_tag', { message: comparison })
          .note(comparison, listed(findings.slice(0, 3)))
          .tell('tool_tag', { message: comparison, type: 'fold_end' }, 0)
      })
      .doing('Writing the report')
      .agent('reporter', () => telling.say(withoutCode(writeReport(material))))
  },

  slides(telling, { product, sections, findings, pictures }) {
    const plan = {
      thought: 'One idea a page, and a story that leads to a decision.',
      title: product.title,
      steps: sections.map(({ heading, caption }) => ({
        title: heading,
        description: `(${caption.replace(/\.$/, '')})`,
        note: '',
      })),
    }
    telling
      .agent('planner', () => {
        telling.say('A deck is a talk, not a document. So I begin with what people should do at its end.')
        telling.doing('Sketching the story').fold('The story in short', JSON.stringify(plan), 'plan_schedule')
      })
      .tell('go_button', { text: 'Make the slides' })
      .doing('Looking for pictures', true)
      .fold('Pictures for the slides', asImages(pictures), 'search_image')
      .fold(
        'The look',
        '**Large serif headings**, quiet text, one colour from the cover on every page.\n\n- plenty of room at the edges\n- a picture on every second page',
        'slide_design',
      )
    for (const [index, { heading, text }] of sections.entries()) {
      telling.doing(`Setting page ${index * 2 + 2} of 10`)
      telling.fold(heading, `### ${heading}\n\n${firstSentence(text)}`, 'slide_design')
    }
    telling
      .doing('Putting the pages in order', true)
      .note('Last look', `What people will take home: ${findings[0]}.`)
  },

  picture(telling, { product, cover, lead, subject }) {
    telling
      .agent('coordinator', () => {
        telling.doing('Imagining the scene')
        telling.note(
          'The idea',
          `**${product.title}**, in the light of an early evening. ${firstSentence(lead)}`,
        )
      })
      .fold(
        'Composition and colour',
        '- the main thing a little off the centre\n- cool shadows, one warm light\n- nothing in the foreground that distracts',
        'visual_principles',
      )
      .tell('go_button', { text: 'Paint it' })
      .doing('Painting the light', true)
      .tell('tool_call', { tool_name: 'paint', tool_input: { query: product.title } }, 1500)
      .tell('tool_call_result', { tool_name: 'paint' }, 0)
      .fold('First sketch', asImages([cover]), 'search_image')
      .doing(`Adding what ${subject.scenes[0] === 'forms' ? 'holds it together' : 'makes it feel real'}`)
      .note('Finishing', 'The edges are softer now, and the eye goes where it should.')
  },

  film(telling, { product, cover, film }) {
    telling
      .agent('coordinator', () => {
        telling
          .doing('Writing the scenes')
          .note(
            'Storyboard',
            `| Second | What we see |\n|---|---|\n| 0 | Wide and still: ${product.title.toLowerCase()} |\n| 2 | The light begins to move |\n| 4 | We come closer, and stay |`,
          )
      })
      .tell('go_button', { text: 'Shoot it' })
      .doing('Lighting the set', true)
      .fold('Stills', asImages([cover, { ...cover, url: film.still }]), 'search_image')
      .doing('Filming', true)
      .tell('tool_call', { tool_name: 'film', tool_input: { query: product.title } }, 2500)
      .tell('tool_call_result', { tool_name: 'film' }, 0)
      .note('Cutting', 'Six seconds, no cut that you would notice.')
  },
}

const sentences = (text: string, count: number) =>
  text
    .replaceAll('**', '')
    .split(/(?<=[.?!])\s+/)
    .slice(0, count)
    .join(' ')

const firstSentence = (text: string) => sentences(text, 1)

const listed = (lines: readonly string[]) => lines.map((line) => `- ${line}`).join('\n')

const withoutCode = (markdown: string) => markdown.replace(/```.*?```/gs, '').trim()

/** Begins with another page each time. */
const pagesFrom = ({ sources }: Material, first: number) =>
  sources.map((_, index) => {
    const source = sources[(first + index) % sources.length]!
    return { ...source, url: atSite(source) }
  })

export const asLinks = (material: Material) =>
  pagesFrom(material, 0).map(({ title, url }) => ({ title, url, favicon: faviconOf(url) }))

const asPages = (material: Material, first: number) =>
  pagesFrom(material, first)
    .map(({ title, quote, url }) => `Title: ${title}\nContent: ${quote}\nURL: ${url}`)
    .join('\n')

/** On one's own machine every site has a host of its own, which leads here all the same. */
function atSite({ site, url }: Material['sources'][number]): string {
  const page = new URL(url)
  if (page.hostname === 'localhost')
    page.hostname = `${site.toLowerCase().replace(/[^a-z]+/g, '-')}.localhost`
  return page.href
}

const asImages = (pictures: readonly Picture[]) =>
  pictures.map(({ caption, url }) => `![${caption}](${url})`).join('\n')
