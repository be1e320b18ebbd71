import type { FastifyReply } from 'fastify'
import type { Backend } from '../Backend'

/** Fake favicon service, which draws the domain's first letter on a colored square. */
export function fakeFaviconRoutes({ app }: Backend): void {
  app.get<{ Querystring: { domain?: string } }>('/dev/s2/favicons', ({ query }, reply) =>
    sendFavicon(reply, String(query.domain ?? '')),
  )
  // The fake websites that the assistant cites are subdomains of this host, so their favicons are requested here, too.
  app.get('/favicon.ico', ({ host }, reply) => sendFavicon(reply, host))
}

function sendFavicon(reply: FastifyReply, host: string): FastifyReply {
  const domain = host.replace(/^www\./, '')
  const letter = /[a-z0-9]/i.exec(domain)?.[0].toUpperCase() ?? ''
  const hue = [...domain].reduce((sum, char) => (sum * 31 + char.charCodeAt(0)) % 360, 7)
  return reply
    .type('image/svg+xml')
    .header('Cache-Control', 'public, max-age=86400')
    .send(`<svg xmlns="http://www.w3.org/2000/svg" width="64" height="64"><rect width="64" height="64" rx="14" \
fill="hsl(${hue} 62% 46%)"/><text x="32" y="45" font-family="sans-serif" font-size="38" font-weight="700" fill="#fff" \
text-anchor="middle">${letter}</text></svg>`)
}
