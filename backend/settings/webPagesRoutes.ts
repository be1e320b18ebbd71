/*
 * Turns constant English texts into small web pages and serves them in the reader's language. Each
 * entry of the page table becomes a route, while a hook catches desktop links before the app's own
 * start page can answer them. Both ways end in the same function, which builds the whole document,
 * translates it and sends it.
 */
import { readFileSync } from 'node:fs'
import type { FastifyReply } from 'fastify'
import type { Backend } from '../Backend'
import { languageFromHeaders, translatePage } from '../translate'

/**
 * Texts are put into the document without escaping, so they may contain links, but a literal
 * ampersand or angle bracket must be written as HTML.
 */
interface Page {
  title: string
  /** Headings with their HTML content. */
  sections: [string, string][]
}

const homeLink = '<a href="/">Back to Zorvi</a>'

/**
 * Each key is a route, and some texts link to others by path, so renaming one means changing those
 * links too. A text starts inside an open paragraph and must end inside one. Where it has two
 * paragraphs, it closes the first and leaves the second open for the template.
 */
const pages: Record<string, Page> = {
  '/privacy': {
    title: 'Privacy Policy',
    sections: [
      [
        'What we store',
        'Accounts, groups, messages, and files are stored in the data folder on this machine.',
      ],
      [
        'Who we share it with',
        'No one. Notifications go through your browser’s push service, but they’re encrypted, so only your device can read them.</p>' +
          '<p>When you dictate or talk in a call, your browser may send your voice to the company behind the browser, to be turned into text.',
      ],
      [
        'How to delete it',
        'Delete your account in the app. Your messages and files go with it, except for avatars you chose for a group.',
      ],
    ],
  },
  '/terms': {
    title: 'Terms Of Service',
    sections: [
      ['What this is', 'A version of Zorvi that runs on a single machine, for testing and development.'],
      ['House rules', 'Be kind to each other. That includes the assistant.'],
    ],
  },
  '/subscription': {
    title: 'Subscription',
    sections: [
      ['Plans', 'Purchases are only simulated here. You won’t be charged for any plan.'],
      ['Questions', 'See <a href="/subscription/faq">how credits work</a>.'],
    ],
  },
  '/subscription/faq': {
    title: 'Questions about plans',
    sections: [
      [
        'What are credits?',
        'The assistant uses them to make images, videos, and reports. With a plan, you get new ones every month.',
      ],
      [
        'What if I run out?',
        'You can keep chatting, and you won’t lose anything. You’ll just need new credits to make more.',
      ],
      [
        'Can I change my plan?',
        'Anytime. An upgrade starts right away, a downgrade at the end of the period you’ve paid for.',
      ],
      [
        'How do I cancel?',
        'In the store where you subscribed. You’ll keep your plan until the end of the period you’ve paid for.</p>' +
          '<p><a href="/dev/store">Your subscriptions</a>',
      ],
    ],
  },
}

/**
 * Has no entry in the table, because its address is the app's own and only the query tells the two
 * apart.
 */
const desktopPage: Page = {
  title: 'Continue on desktop',
  sections: [
    ['Your work is saved', 'On the live site, your work would now open in the full editor.'],
    [
      'On this machine',
      'This version doesn’t have the full editor. You’ll find your work in the app on your phone.',
    ],
  ],
}

/** Short versions of Zorvi's web pages that the app links to. */
export function webPagesRoutes({ app }: Backend): void {
  // Loaded at registration and kept in memory, so requests don't touch the disk, but an edited
  // style sheet needs a restart.
  const css = readFileSync(new URL('./web/page.css', import.meta.url), 'utf8')
  app.get('/dev/page.css', async (_request, reply) => reply.type('text/css').send(css))

  for (const [path, page] of Object.entries(pages)) {
    // With /privacy?lang=fr, the language is looked up in a made-up header set that holds only fr,
    // so the browser's own preferences don't count. Without lang, or with an empty one, the real
    // headers decide.
    app.get<{ Querystring: { lang?: string } }>(path, async ({ headers, query: { lang } }, reply) =>
      sendPage(reply, page, languageFromHeaders(lang ? { 'x-user-language': lang } : headers)),
    )
  }
  // Links for continuing on a desktop computer lead to the app's own URL, with a `redirectType` in the query.
  app.addHook<{ Querystring: { redirectType?: string } }>('onRequest', async (request, reply) => {
    // The address must begin with /? and redirectType must not be empty. The hook runs for other
    // requests too, but returns nothing for them, which lets Fastify carry on to their routes.
    if (request.url.startsWith('/?') && request.query.redirectType) return sendPage(reply, desktopPage, 'en')
  })
}

/**
 * Translation comes last, so that it covers the title, the sections and the link home in one pass.
 */
const sendPage = (reply: FastifyReply, { title, sections }: Page, language: string) => {
  const page =
    `<!doctype html><html lang="en"><meta charset="utf-8"><meta name="viewport" content="width=device-width">` +
    `<title>${title}</title><link rel="stylesheet" href="/dev/page.css"><h1>${title}</h1>` +
    sections.map(([heading, text]) => `<h2>${heading}</h2><p>${text}</p>`).join('') +
    `<nav>${homeLink}</nav>`
  return reply.type('text/html; charset=utf-8').send(translatePage(language, page))
}
