import { randomBytes } from 'node:crypto'
import sharp from 'sharp'
import { limitRendering } from '../../files/openImage'
import type { Collection, Store } from '../../Store'
import { renderScene } from '../pictures/renderScene'
import { type SceneName, scenes } from '../pictures/scenes'
import { deckToPdf } from './deckToPdf'
import { designDeck } from './designDeck'
import { idWithKey, type Product, ProductContent } from './Product'

/** A PDF takes megabytes, but is only needed for a few minutes. */
const maxCachedPdfs = 10

/** The assistant's products by conversation id. */
export class ProductStore {
  private readonly products: Collection<Product>
  private readonly pdfCache = new Map<string, Promise<Buffer>>()

  constructor(store: Store) {
    this.products = store.collection('assistant.products')
  }

  get(id: string, kind?: Product['kind']): Product | undefined {
    const product = this.products.get(id)
    return kind && product?.kind !== kind ? undefined : product
  }

  /** Returns undefined if the secret key in the name is missing or wrong. */
  byIdWithKey(name: string, kind?: Product['kind']): Product | undefined {
    const product = this.get(name.split('_')[0]!, kind)
    return product && idWithKey(product) === name ? product : undefined
  }

  create(
    id: string,
    kind: Product['kind'],
    title: string,
    options: Pick<Product, 'language' | 'cast'> = {},
  ): Product {
    const product = { id, kind, title, madeAt: Date.now(), key: randomBytes(12).toString('hex'), ...options }
    this.products.put(id, product)
    return product
  }

  remove(id: string): void {
    this.products.delete(id)
  }

  /** Returns undefined for an unknown scene. */
  renderImage(scene: string, seed: string): Promise<Buffer> | undefined {
    if (!Object.hasOwn(scenes, scene)) return undefined
    return limitRendering(() =>
      sharp(Buffer.from(renderScene(scene as SceneName, seed)))
        .jpeg({ quality: 88 })
        .toBuffer(),
    )
  }

  /** Renders the PDF on demand and caches it, because that takes a moment. */
  renderPdf(product: Product): Promise<Buffer> {
    const cachedPdf = this.pdfCache.get(product.id)
    if (cachedPdf) return cachedPdf
    const pdf = deckToPdf(product.title, designDeck(new ProductContent(product, '')), (url) => {
      const [scene, seed] = url.split('/').slice(-2)
      return this.renderImage(scene!, decodeURIComponent(seed!.replace(/\.jpg$/, '')))!
    })
    this.pdfCache.set(product.id, pdf)
    pdf.catch(() => this.pdfCache.delete(product.id))
    if (this.pdfCache.size > maxCachedPdfs) this.pdfCache.delete(this.pdfCache.keys().next().value!)
    return pdf
  }
}
