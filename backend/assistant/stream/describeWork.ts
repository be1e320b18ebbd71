/*
 * Writes down in advance what the assistant will tell while it makes a product or works on a
 * photo, as a Plan for Works.begin. One Telling collects the events: describeWork adds the
 * opening, the entry in `works` for the product's kind adds its own part, and then the chosen turn
 * changes the list before the closing events are added. What is called first is told first, so
 * moving a call moves it in the stream. The functions at the end put sources, findings and
 * pictures into the words and links that the events hold.
 */
import { type Language, type Phrase, say } from '../languages/speech'
import { firstSentences } from '../products/firstSentences'
import type { Material, Picture } from '../products/Product'
import { withoutOutline, writeReport } from '../products/writeReport'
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
    .doing(material.say('thinking'))
    .tell('thinking_start')
  works[kind](telling, material)

  // The same array that `telling` goes on writing to: shortening it here also decides where the
  // next event lands.
  const { events } = telling
  // Counted without the closing events. A list of 30 gives 15, so a failure keeps indexes 0 to 14
  // and its error takes index 15.
  const middle = Math.floor(events.length / 2)
  // Takes effect only for a listener who is waiting for this event. Whoever comes back after its
  // time hears it like any other.
  if (turn === 'cut') events[middle]!.isCut = true
  if (turn === 'fail' || turn === 'limit') events.length = middle
  if (turn === 'fail') telling.tell('error', { message: material.say('failed') })
  if (turn === 'limit') {
    const credits = { event: 'upgrade_membership', data: { estimated_credits: 120 }, after: 0 }
    // Goes past `tell`, which has no way to name a single recipient. Everybody else hears the
    // closing events directly after the shortened list.
    events.push({ ...credits, onlyFor: askerId })
  }
  // Has to come after the shortening, so that listeners hear an end whatever the turn was.
  telling.tell('final_session_state').tell('end_of_workflow', {}, 0)
  // Hurrying sets the waits to 0, and then nobody would be waiting at the marked event to be cut
  // off. That is why `cut` keeps the human pace, just as `slow` does.
  return { events, isSlow: turn === 'cut' || turn === 'slow' }
}

/** The same for a picture that is made after a template. */
export function describeTemplate(name: string, photo: string, language: Language): Plan {
  // No agents or handoff here, and the plan ends without `end_of_workflow`. The note is told in
  // pieces of up to three words, 90 ms each: seven short words make three pieces and take 270 ms.
  const telling = new Telling()
  const words = (phrase: Phrase) => say(language, phrase)
  telling
    .doing(words('lookingAtPhoto'), true)
    .fold(name, asImages([{ caption: name, url: photo }]), 'search_image')
    .note(words('colours'), words('coloursText'))
    .doing(words('developing'), true)
    .tell('tool_call', { tool_name: 'filter', tool_input: { query: name } }, 2000)
    .tell('tool_call_result', { tool_name: 'filter' }, 0)
  return { events: telling.tell('final_session_state').events }
}

const handoffs = { research: 'deep_research', slides: 'ai_slides', picture: 'ai_design', film: 'ai_video' }

/**
 * Each entry only adds to the Telling it is given and returns nothing. The key type makes the
 * compiler ask for an entry for each kind in `handoffs`.
 */
const works: Record<keyof typeof handoffs, (telling: Telling, material: Material) => void> = {
  research(telling, material) {
    const { product, sections, sources, findings, pictures } = material
    const topic = product.title
    const plan = {
      thought: material.say('lookAround'),
      title: topic,
      steps: sections.map(({ heading, text }) => ({
        agent_name: 'researcher',
        title: heading,
        description: firstSentences(text),
        note: '',
      })),
    }
    // The answer to the go-ahead is told only until the next `rainbow_fonts` event is due, which
    // here is the search inside the researcher's part.
    telling
      .agent('planner', () => telling.say(`\`\`\`json\n${JSON.stringify(plan, undefined, 1)}\n\`\`\``))
      .askToGoOn(topic, material.say('thinking'))
      .agent('researcher', () => {
        // Two different methods: `material.say` returns a phrase, and `telling.say` splits it into
        // pieces and adds them as events.
        telling.say(material.say('lookAround'))
        telling.doing(material.say('searching', { topic }), true)
        telling.tell('tool_call', { tool_name: 'web_search', tool_input: { query: topic } }, 1800)
        telling
          .tell('tool_call_result', { tool_name: 'web_search' }, 0)
          .tell('search_urls', asLinks(material))
        for (const [index, { heading, text }] of sections.entries()) {
          // The remainder starts over when sources run out: with 2 sources, the third section
          // reads the first again. `asPages` gets the same index, so its list begins with the page
          // named here. With sections but no sources, this line throws.
          const { title } = sources[index % sources.length]!
          telling.doing(material.say('reading', { title }))
          telling.fold(heading, asPages(material, index), 'search_web').note(heading, firstSentences(text, 2))
        }
        telling
          .doing(material.say('findingPictures'))
          .fold(material.say('pictures'), asImages(pictures), 'search_image')
        // The closing tag repeats this message and adds `fold_end`, so the two enclose the note
        // with up to three findings.
        const comparison = material.say('comparing')
        telling
          .tell('tool_tag', { message: comparison })
          .note(comparison, listed(findings.slice(0, 3)))
          .tell('tool_tag', { message: comparison, type: 'fold_end' }, 0)
      })
      .doing(material.say('writing'))
      .agent('reporter', () => telling.say(withoutOutline(writeReport(material))))
  },

  slides(telling, material) {
    const { product, sections, pictures } = material
    // Told in one piece as JSON, not word by word. Only a full stop at the very end of a caption
    // is dropped, because brackets go around it.
    const plan = {
      thought: material.say('storyThought'),
      title: product.title,
      steps: sections.map(({ heading, caption }) => ({
        title: heading,
        description: `(${caption.replace(/\.$/, '')})`,
        note: '',
      })),
    }
    telling
      .agent('planner', () => {
        telling.say(material.say('talk'))
        telling
          .doing(material.say('sketching'))
          .fold(material.say('story'), JSON.stringify(plan), 'plan_schedule')
      })
      .askToGoOn(product.title, material.say('thinking'))
      .doing(material.say('findingPictures'), true)
      .fold(material.say('pictures'), asImages(pictures), 'search_image')
      .fold(material.say('look'), material.say('lookText'), 'slide_design')
    for (const [index, { heading, text }] of sections.entries()) {
      telling
        .doing(material.say('page', { page: String(index * 2 + 2) }))
        .fold(heading, `### ${heading}\n\n${firstSentences(text)}`, 'slide_design')
    }
    telling.doing(material.say('ordering'), true)
  },

  picture(telling, material) {
    // The coordinator appears again here, under the same `coordinator_1` as in the opening.
    const { product, cover } = material
    telling
      .agent('coordinator', () => {
        telling
          .doing(material.say('imagining'))
          .note(material.say('idea'), material.say('ideaText', { topic: product.title }))
      })
      .fold(material.say('composition'), material.say('compositionText'), 'visual_principles')
      .askToGoOn(product.title, material.say('thinking'))
      .doing(material.say('painting'), true)
      .tell('tool_call', { tool_name: 'paint', tool_input: { query: product.title } }, 1500)
      .tell('tool_call_result', { tool_name: 'paint' }, 0)
      .fold(material.say('sketch'), asImages([cover]), 'search_image')
      .note(material.say('finishing'), material.say('finishingText'))
  },

  film(telling, material) {
    // The second picture is a copy of the cover with another address, so both have the same
    // caption.
    const { product, cover, film } = material
    telling
      .agent('coordinator', () => {
        telling.doing(material.say('scenes')).note(material.say('storyboard'), material.say('storyboardText'))
      })
      .askToGoOn(product.title, material.say('thinking'))
      .doing(material.say('lighting'), true)
      .fold(material.say('stills'), asImages([cover, { ...cover, url: film.still }]), 'search_image')
      .doing(material.say('filming'), true)
      .tell('tool_call', { tool_name: 'film', tool_input: { query: product.title } }, 2500)
      .tell('tool_call_result', { tool_name: 'film' }, 0)
      .note(material.say('cutting'), material.say('cuttingText'))
  },
}

const listed = (lines: readonly string[]) => lines.map((line) => `- ${line}`).join('\n')

/** Begins with another page each time. */
const pagesFrom = ({ sources }: Material, first: number) =>
  sources.map((_, index) => {
    // The remainder keeps the index in range however large `first` is: with 3 sources and `first`
    // 5, the order is third, first, second.
    const source = sources[(first + index) % sources.length]!
    return { ...source, url: atSite(source) }
  })

/**
 * Starting at 0 keeps the given order. The icon is derived from the address after `atSite` has
 * changed it, so both refer to the same host.
 */
export const asLinks = (material: Material) =>
  pagesFrom(material, 0).map(({ title, url }) => ({ title, url, favicon: faviconOf(url) }))

const asPages = (material: Material, first: number) =>
  pagesFrom(material, first)
    .map(({ title, quote, url }) => `Title: ${title}\nContent: ${quote}\nURL: ${url}`)
    .join('\n')

/** On one's own machine every site has a host of its own, which leads here all the same. */
function atSite({ site, url }: Material['sources'][number]): string {
  const page = new URL(url)
  // Runs of anything but the letters a to z become one hyphen, after lower-casing: `Garden Notes`
  // leads to `garden-notes.localhost`. Port and path stay.
  if (page.hostname === 'localhost')
    page.hostname = `${site.toLowerCase().replace(/[^a-z]+/g, '-')}.localhost`
  // Other hosts also come back in parsed form, so an address without a path gains a slash at its
  // end.
  return page.href
}

/**
 * One picture per line. An empty list gives an empty string, for which `fold` still adds an event.
 */
const asImages = (pictures: readonly Picture[]) =>
  pictures.map(({ caption, url }) => `![${caption}](${url})`).join('\n')
