/*
 * Registers the HTTP routes through which products are read, as files and as API endpoints. File
 * routes find a product by the id and key in its URL and check no account, while endpoints for a
 * conversation go through `findReadableProduct`. Both wrap the product in a `ProductContent`, from
 * which pages, slides and reports are built anew for each request.
 */
import { readdirSync, readFileSync } from 'node:fs'
import { extname } from 'node:path'
import type { FastifyReply, FastifyRequest } from 'fastify'
import {
  exportSlides,
  getFileUrl,
  getNewsDetail,
  getReportContent,
  getSlidePages,
} from '../../src/model/product/productEndpoints'
import type { Account } from '../accounts/Accounts'
import type { Backend } from '../Backend'
import { sendMedia } from '../files/sendMedia'
import { HttpError } from '../HttpError'
import { serve } from '../serve'
import { deckToHtml } from './products/deckToHtml'
import { readLatinFont } from './products/deckToPdf'
import { designDeck } from './products/designDeck'
import { citedSourceToHtml, reportToHtml } from './products/htmlPages'
import { idWithKey, type Product, ProductContent, toImageLink } from './products/Product'
import type { ProductAccess } from './products/ProductAccess'
import type { ProductStore } from './products/ProductStore'
import { fonts, type Slide } from './products/Slide'
import { writeReport } from './products/writeReport'

/**
 * The trailing slash matters: without it, `new URL(name, mediaFolder)` would replace `media`
 * instead of resolving inside it.
 */
const mediaFolder = new URL('./media/', import.meta.url)
const contentTypes: Record<string, string> = {
  '.jpg': 'image/jpeg',
  '.mp4': 'video/mp4',
  '.pdf': 'application/pdf',
  '.webp': 'image/webp',
  '.woff2': 'font/woff2',
}

type ParamsRequest = FastifyRequest<{ Params: Record<string, string> }>

export function productRoutes(backend: Backend, products: ProductStore, productAccess: ProductAccess): void {
  const { app } = backend
  // The recursive listing also returns folders, which `readFileSync` can't read. Dropping names
  // without an extension removes them, so a folder with a dot in its name would break startup.
  const mediaNames = readdirSync(mediaFolder, { recursive: true, encoding: 'utf8' }).filter((name) =>
    extname(name),
  )
  // Files are read once, at registration. A request path is only a key in this map, such as
  // `films/dog.mp4`, so files added later need a restart.
  const media = new Map<string, Uint8Array>(
    mediaNames.map((name) => [name, readFileSync(new URL(name, mediaFolder))]),
  )
  for (const { file, weight } of Object.values(fonts)) {
    media.set(`fonts/${file}-${weight}.woff2`, readLatinFont(file, weight, 'woff2'))
  }

  // Only `undefined` leads to a 404; `null` or an empty value would pass.
  const requireFound = <T>(value: T | undefined): T => {
    if (value === undefined) throw new HttpError(404, 'This is no longer available.')
    return value
  }
  // A product the user can't read gives `undefined`, just like a missing one, so callers answer
  // both in the same way.
  const findReadableProduct = ({ id }: Account, productId: string, kind: Product['kind']) =>
    productAccess.canRead(id, productId) ? products.get(productId, kind) : undefined
  const contentOf = (product: Product, request: FastifyRequest) =>
    new ProductContent(product, backend.originOf(request))

  // The router prefers more specific paths to a wildcard, so the routes below still get their
  // requests although this one is registered first.
  app.get('/files/assistant/*', ({ params }: ParamsRequest, reply) => {
    const name = params['*']!
    return sendFile(reply, name, requireFound(media.get(name)))
  })

  // The check comes before the `await`, so it catches `undefined` returned directly, not a promise
  // that resolves to it.
  app.get('/files/assistant/pictures/:scene/:words.jpg', async ({ params }: ParamsRequest, reply) =>
    sendFile(reply, '.jpg', await requireFound(products.renderImage(params.scene!, params.words!))),
  )

  app.get('/files/assistant/decks/:name.pdf', async ({ params }: ParamsRequest, reply) =>
    sendFile(
      reply,
      '.pdf',
      await products.renderPdf(requireFound(products.byIdWithKey(params.name!, 'slides'))),
    ),
  )

  app.get('/files/assistant/product/:name', (request: ParamsRequest, reply) => {
    const product = requireFound(products.byIdWithKey(request.params.name!))
    const content = contentOf(product, request)
    return sendSandboxedPage(
      reply,
      product.kind === 'slides' ? renderSlidesPage(designDeck(content), content) : reportToHtml(content),
    )
  })

  // Numbers start at 1, matching the `index + 1` in the source URLs of `ProductContent`.
  app.get('/files/assistant/sources/:name/:number', (request: ParamsRequest, reply) => {
    const { name, number } = request.params
    const content = contentOf(requireFound(products.byIdWithKey(name!, 'research')), request)
    return sendSandboxedPage(reply, requireFound(citedSourceToHtml(content, Number(number))))
  })

  serve(backend, getReportContent, ({ conversation_id }, user, { request }) => {
    const content = contentOf(requireFound(findReadableProduct(user, conversation_id, 'research')), request)
    return {
      title: content.product.title,
      content: writeReport(content),
      imgs_url: content.sectionImages.map(toImageLink),
    }
  })

  // The deck is designed as a whole, then each slide becomes a page of its own: three slides give
  // three `code` entries.
  serve(backend, getSlidePages, ({ conversation_id }, user, { request }) => {
    const content = contentOf(requireFound(findReadableProduct(user, conversation_id, 'slides')), request)
    const slides = designDeck(content)
    return { success: true, message: slides.map((slide) => ({ code: renderSlidesPage([slide], content) })) }
  })

  // Rendering is awaited although its result is dropped, so that a failure surfaces here and not
  // when the link is opened.
  serve(backend, exportSlides, async ({ conversation_id, format }, user, { request }) => {
    if (format !== 'pdf') throw new HttpError(400, 'Slides can only be exported as "pdf".')
    const product = requireFound(findReadableProduct(user, conversation_id, 'slides'))
    await products.renderPdf(product)
    return {
      success: true,
      message: `${backend.originOf(request)}/files/assistant/decks/${idWithKey(product)}.pdf`,
    }
  })

  // Unlike the other endpoints, this one answers with nulls instead of a 404 when there is no
  // readable deck.
  serve(backend, getFileUrl, ({ conversation_id }, user, { request }) => {
    const product = findReadableProduct(user, conversation_id, 'slides')
    if (!product) return { file_url: null, cover: null, imgs_url: null }
    const content = contentOf(product, request)
    return {
      file_url: content.pageUrl,
      cover: content.coverImage.url,
      imgs_url: content.allImages.map(toImageLink),
    }
  })

  // Nothing is looked up: the title is fixed and `news_id` only feeds the random seed, so the same
  // id gives the same article. "trains" in the title selects the `train` cover.
  serve(backend, getNewsDetail, ({ news_id }, _, { request }) => {
    const news = {
      id: news_id,
      title: 'More night trains starting this summer',
      kind: 'research',
      madeAt: 0,
    } as const
    const content = contentOf(news, request)
    return {
      data: {
        news_id,
        title: news.title,
        description: content.leadText,
        cover: content.coverImage.url,
        cover_width: 1200,
        cover_height: 675,
        content: writeReport(content),
        citations: content.sources.map(({ title, quote, url }) => ({
          type: 'web',
          title,
          content: quote,
          url,
        })),
        images: content.sections.map(({ picture: { url, caption } }) => ({
          image_url: url,
          title: caption,
        })),
      },
    }
  })
}

const renderSlidesPage = (slides: Slide[], { origin, product }: ProductContent): string =>
  deckToHtml(slides, origin, product.title, product.language)

/**
 * Accepts a name or a bare extension: `extname('.jpg')` is empty, so the argument itself becomes
 * the key. Sandboxed pages have an opaque origin, so their fonts load only with the CORS header.
 */
function sendFile(reply: FastifyReply, nameOrExtension: string, file: Uint8Array): FastifyReply {
  reply.header('Access-Control-Allow-Origin', '*')
  return sendMedia(reply, file, contentTypes[extname(nameOrExtension) || nameOrExtension]!)
}

/** The page has the same origin as the app, so the sandbox keeps it from accessing the app's data. */
function sendSandboxedPage(reply: FastifyReply, page: string): FastifyReply {
  // Without `allow-scripts`, no script runs in the page. `allow-popups` lets links open new tabs,
  // and inline styles need their own exception from `default-src 'none'`.
  const policy =
    "sandbox allow-popups; default-src 'none'; style-src 'unsafe-inline'; img-src *; font-src *; media-src *"
  return reply.type('text/html').header('Content-Security-Policy', policy).send(page)
}
