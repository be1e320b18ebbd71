import { randomBytes } from 'node:crypto'
import type { Collection, Store } from '../../Store'
import { renderScene } from '../pictures/renderScene'
import { SvgRenderer } from '../pictures/SvgRenderer'
import { type SceneName, scenes } from '../pictures/scenes'
import { deckToPdf } from './deckToPdf'
import { designDeck } from './designDeck'
import { type Product, ProductContent, urlName } from './Product'

/** A deck takes megabytes, and is wanted for minutes. */
const maxCachedPdfs = 10

/** What the assistant has made, by the conversation id that its cards carry. */
export class ProductStore {
  private readonly products: Collection<Product>
  private readonly imageRenderer = new SvgRenderer()
  private readonly pdfCache = new Map<string, Promise<Buffer>>()

  constructor(store: Store) {
    this.products = store.collection('assistant.products')
  }

  get(id: string, kind?: Product['kind']): Product | undefined {
    const product = this.products.get(id)
    return kind && product?.kind !== kind ? undefined : product
  }

  /** By what its addresses call it. */
  byUrlName(name: string, kind?: Product['kind']): Product | undefined {
    const product = this.get(name.split('_')[0]!, kind)
    return product && urlName(product) === name ? product : undefined
  }

  create(
    id: string,
    kind: Product['kind'],
    title: string,
    more: Pick<Product, 'language' | 'cast'> = {},
  ): Product {
    const product = { id, kind, title, madeAt: Date.now(), key: randomBytes(12).toString('hex'), ...more }
    this.products.put(id, product)
    return product
  }

  /** Nobody has paid for it. */
  remove(id: string): void {
    this.products.delete(id)
  }

  /** Undefined for a scene that nobody can paint. */
  renderImage(scene: string, words: string): Promise<Uint8Array> | undefined {
    if (!Object.hasOwn(scenes, scene)) return undefined
    return this.imageRenderer.renderJpeg(`${scene} ${words}`, () => renderScene(scene as SceneName, words))
  }

  /** It is made when somebody wants it, which takes a moment. */
  renderPdf(product: Product): Promise<Buffer> {
    const known = this.pdfCache.get(product.id)
    if (known) return known
    const made = deckToPdf(product.title, designDeck(new ProductContent(product, '')), (address) => {
      const [scene, words] = address.split('/').slice(-2)
      return this.renderImage(scene!, decodeURIComponent(words!.replace(/\.jpg$/, '')))!
    })
    this.pdfCache.set(product.id, made)
    made.catch(() => this.pdfCache.delete(product.id))
    if (this.pdfCache.size > maxCachedPdfs) this.pdfCache.delete(this.pdfCache.keys().next().value!)
    return made
  }

  close(): void {
    this.imageRenderer.close()
  }
}
