import { randomBytes } from 'node:crypto'
import type { Collection, Store } from '../../Store'
import { paint } from '../pictures/paint'
import { Studio } from '../pictures/Studio'
import { type SceneName, scenes } from '../pictures/scenes'
import { deckAsPdf } from './deckAsPdf'
import { designDeck } from './designDeck'
import { addressName, Material, type Product } from './Product'

/** A deck takes megabytes, and is wanted for minutes. */
const mostFiles = 10

/** What the assistant has made, by the conversation id that its cards carry. */
export class Products {
  private readonly products: Collection<Product>
  private readonly studio = new Studio()
  private readonly files = new Map<string, Promise<Buffer>>()

  constructor(store: Store) {
    this.products = store.collection('assistant.products')
  }

  get(id: string, kind?: Product['kind']): Product | undefined {
    const product = this.products.get(id)
    return kind && product?.kind !== kind ? undefined : product
  }

  /** By what its addresses call it. */
  at(name: string, kind?: Product['kind']): Product | undefined {
    const product = this.get(name.split('_')[0]!, kind)
    return product && addressName(product) === name ? product : undefined
  }

  make(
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
  forget(id: string): void {
    this.products.delete(id)
  }

  /** Undefined for a scene that nobody can paint. */
  picture(scene: string, words: string): Promise<Uint8Array> | undefined {
    if (!Object.hasOwn(scenes, scene)) return undefined
    return this.studio.picture(`${scene} ${words}`, () => paint(scene as SceneName, words))
  }

  /** It is made when somebody wants it, which takes a moment. */
  pdf(product: Product): Promise<Buffer> {
    const known = this.files.get(product.id)
    if (known) return known
    const made = deckAsPdf(product.title, designDeck(new Material(product, '')), (address) => {
      const [scene, words] = address.split('/').slice(-2)
      return this.picture(scene!, decodeURIComponent(words!.replace(/\.jpg$/, '')))!
    })
    this.files.set(product.id, made)
    made.catch(() => this.files.delete(product.id))
    if (this.files.size > mostFiles) this.files.delete(this.files.keys().next().value!)
    return made
  }

  close(): void {
    this.studio.close()
  }
}
