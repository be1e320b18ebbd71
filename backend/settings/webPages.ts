/*
 * Serves a few short information pages, their shared style sheet and a page for links that would
 * continue on a desktop computer. The texts are constants in English. A request picks a page and a
 * language, then one function builds the HTML and has it translated just before it is sent.
 */
import { readFileSync } from 'node:fs'
import type { FastifyReply } from 'fastify'
import type { Backend } from '../Backend'
import { languageOf, pageIn } from '../inLanguage'

interface Page {
  title: string
  /** A heading and what stands below it. */
  sections: [string, string][]
}

const home = '<a href="/">Back to Zorvi</a>'

/**
 * The keys are the paths under which the pages are served, so a new entry is all that a new page
 * needs. Section texts are HTML and land inside a paragraph. That is why the answer about
 * cancelling can close its paragraph and open a second one, which the template then closes.
 */
const pages: Record<string, Page> = {
  '/privacy': {
    title: 'Privacy Policy',
    sections: [
      ['What is kept', 'Accounts, groups, messages and files stay in the data folder of this machine.'],
      ['Who gets it', 'Nobody. This Zorvi talks to no outside service.'],
      ['How to remove it', 'Delete your account in the app. Everything of yours goes with it.'],
    ],
  },
  '/terms': {
    title: 'Terms Of Service',
    sections: [
      ['What this is', 'A Zorvi for one machine, for trying it out and for building it.'],
      ['How to behave', 'Be kind to each other. The assistant counts as one of you.'],
    ],
  },
  '/subscription': {
    title: 'Subscription',
    sections: [
      ['Plans', 'Purchases are pretended here: no plan costs anything, and nothing is charged.'],
      ['Questions', 'The <a href="/subscription/faq">answers</a> say how credits work.'],
    ],
  },
  '/subscription/faq': {
    title: 'Questions about plans',
    sections: [
      ['What are credits?', 'What the assistant spends on pictures, films and reports. A plan refills them.'],
      [
        'What if I run out?',
        'Everything stays as it is, and chatting goes on. Only new results have to wait.',
      ],
      [
        'Can I change my plan?',
        'At any time. A larger one begins at once, a smaller one when what you have paid for is over.',
      ],
      [
        'How do I cancel?',
        'In the store where you subscribed. The plan stays until the next payment would be due.</p>' +
          '<p><a href="/dev/store">Your subscriptions</a>',
      ],
    ],
  },
}

/**
 * Kept out of the pages above because it has no path of its own: the hook below sends it.
 */
const desktop: Page = {
  title: 'Go on here',
  sections: [
    ['Your work is saved', 'On the product’s site the large editor would open now, with what you made.'],
    ['On this machine', 'There is no large editor here: what the phone shows is all there is.'],
  ],
}

/** The product's pages on the web that the app links to, in short. */
export function webPagesRoutes({ app }: Backend): void {
  // Read once, when the routes are registered. A missing file therefore stops the start, and a
  // changed one shows up after a restart.
  const css = readFileSync(new URL('./web/page.css', import.meta.url), 'utf8')
  app.get('/dev/page.css', async (_request, reply) => reply.type('text/css').send(css))

  for (const [path, page] of Object.entries(pages)) {
    // A language in the query replaces the headers entirely: /terms?lang=de is handled as if de
    // were the only language sent. A plain link can carry a query, but no header.
    app.get<{ Querystring: { lang?: string } }>(path, async ({ headers, query: { lang } }, reply) =>
      show(reply, page, languageOf(lang ? { 'x-user-language': lang } : headers)),
    )
  }
  // Links to a desktop computer lead to the app's own address, and say so in their query.
  app.addHook<{ Querystring: { redirectType?: string } }>('onRequest', async (request, reply) => {
    // Only the root path counts: /?redirectType=x gets this page, /terms?redirectType=x doesn't.
    // Sending the reply in the hook ends the request before its route runs. Without a reply, the
    // request goes on as usual.
    if (request.url.startsWith('/?') && request.query.redirectType) return show(reply, desktop, 'en')
  })
}

const show = (reply: FastifyReply, { title, sections }: Page, language: string) => {
  const page =
    `<!doctype html><html lang="en"><meta charset="utf-8"><meta name="viewport" content="width=device-width">` +
    `<title>${title}</title><link rel="stylesheet" href="/dev/page.css"><h1>${title}</h1>` +
    sections.map(([heading, text]) => `<h2>${heading}</h2><p>${text}</p>`).join('') +
    `<nav>${home}</nav>`
  return reply.type('text/html; charset=utf-8').send(pageIn(language, page))
}
