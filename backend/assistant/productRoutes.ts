import { readdirSync, readFileSync } from 'node:fs'
import { extname } from 'node:path'
import {
  exportPpt,
  getFileUrl,
  getNewsDetail,
  getPptList,
  getReportContent,
} from '../../src/model/product/productCalls'
import type { Backend } from '../Backend'
import { origin } from '../files/upload'
import { Refusal } from '../Refusal'
import { serve } from '../serve'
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

  serve(backend, getReportContent, ({ conversation_id }) => {
    const report = products.reports.get(conversation_id)
    if (!report) throw new Refusal(404, 'This report is gone.')
    return report
  })

  serve(backend, getPptList, ({ conversation_id }) => {
    const deck = products.decks.get(conversation_id)
    if (!deck) throw new Refusal(404, 'These slides are gone.')
    return { success: true, message: deck.pages.map((code) => ({ code })) }
  })

  serve(backend, exportPpt, ({ conversation_id, format }, _, { request }) => {
    if (format !== 'pdf') throw new Refusal(400, 'Slides can only be exported as "pdf".')
    if (!products.decks.get(conversation_id)) throw new Refusal(404, 'These slides are gone.')
    return { success: true, message: `${origin(request)}/files/assistant/figures.pdf` }
  })

  serve(
    backend,
    getFileUrl,
    ({ conversation_id }) =>
      products.deckFiles.get(conversation_id) ?? { file_url: null, cover: null, imgs_url: null },
  )

  serve(backend, getNewsDetail, ({ news_id }) => ({
    data: { news_id, title: 'More night trains from this summer' },
  }))
}
