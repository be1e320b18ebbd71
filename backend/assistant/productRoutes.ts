import { readdirSync, readFileSync } from 'node:fs'
import { extname } from 'node:path'
import type { Backend } from '../Backend'
import { Refusal } from '../Refusal'
import { objectOf, text } from '../schemas'
import { type Products, pageOf } from './Products'

const folder = new URL('./media/', import.meta.url)
const types: Record<string, string> = {
  '.mp4': 'video/mp4',
  '.pdf': 'application/pdf',
  '.webm': 'audio/webm',
  '.webp': 'image/webp',
}

export function productRoutes(backend: Backend, products: Products): void {
  const { app } = backend
  const media = new Map(readdirSync(folder).map((name) => [name, readFileSync(new URL(name, folder))]))

  app.get<{ Params: { name: string } }>('/files/assistant/:name', async ({ params }, reply) => {
    const medium = media.get(params.name)
    if (!medium) throw new Refusal(404, 'There is no such file.')
    return reply
      .type(types[extname(params.name)]!)
      .header('Cache-Control', 'public, max-age=86400')
      .header('Access-Control-Allow-Origin', '*')
      .send(medium)
  })

  app.get<{ Params: { id: string } }>('/files/assistant/product/:id', async ({ params }, reply) => {
    const report = products.reports.get(params.id)
    const deck = products.decks.get(params.id)
    if (!report && !deck) throw new Refusal(404, 'There is no such product.')
    reply
      .type('text/html')
      .header('Content-Security-Policy', "sandbox; default-src 'none'; style-src 'unsafe-inline'")
    return report ? pageOf(report) : deck!.pages.join('\n')
  })

  app.post<{ Body: { conversation_id: string } }>(
    '/api/group_chat/get_report_content_from_conv_id',
    { schema: { body: objectOf({ conversation_id: text }) } },
    async (request) => {
      backend.userOf(request)
      const report = products.reports.get(request.body.conversation_id)
      if (!report) throw new Refusal(404, 'This report is gone.')
      return report
    },
  )

  app.get<{ Params: { id: string } }>('/api/ppt/ppt_list/:id', async (request) => {
    backend.userOf(request)
    const deck = products.decks.get(request.params.id)
    if (!deck) throw new Refusal(404, 'These slides are gone.')
    return { success: true, message: deck.pages.map((code) => ({ code })) }
  })

  app.get<{ Querystring: { news_id?: string } }>('/api/v1/news/detail', async (request) => {
    backend.userOf(request)
    return { data: { news_id: request.query.news_id ?? '', title: 'More night trains from this summer' } }
  })
}
