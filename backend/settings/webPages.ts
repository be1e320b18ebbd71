import type { Backend } from '../Backend'
import { Refusal } from '../Backend'

const pages: Record<string, [title: string, ...paragraphs: string[]]> = {
  privacy: [
    'Privacy Policy',
    'This Zorvi runs on one machine. Accounts, groups and messages stay in its data folder and go nowhere else.',
  ],
  terms: [
    'Terms of Use',
    'This Zorvi runs on one machine, for trying it out and for building it. Be kind to each other.',
  ],
  subscription: [
    'Subscription',
    'Purchases here are pretended: no plan costs anything and nothing is charged.',
  ],
}

/** The product's web pages that the app links to. */
export function webPagesRoutes({ app }: Backend): void {
  app.get<{ Params: { page: string } }>('/dev/web/:page', async ({ params }, reply) => {
    const [title, ...paragraphs] = (Object.hasOwn(pages, params.page) && pages[params.page]) || []
    if (!title) throw new Refusal(404, 'There is no such page.')
    return reply
      .type('text/html; charset=utf-8')
      .send(
        `<!doctype html><html lang="en"><meta charset="utf-8"><meta name="color-scheme" content="dark">` +
          `<meta name="viewport" content="width=device-width"><title>${title}</title><h1>${title}</h1>` +
          paragraphs.map((text) => `<p>${text}</p>`).join(''),
      )
  })
}
