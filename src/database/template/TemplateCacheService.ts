import {
  type Decoded,
  integer,
  listOf,
  named,
  recordOf,
  strictly,
  text,
  valueIn,
  withDefault,
} from '../../core/json/Codec'
import { locator } from '../../core/ServiceLocator'
import { StorageService } from '../../core/StorageService'
import { TemplateListItemModel } from '../../model/template/TemplateListItemModel'

/** The templates of one category, as the back end listed them at some time. */
const TemplateCacheData = strictly(
  recordOf({
    templates: withDefault([], listOf({ read: TemplateListItemModel.read })),
    total: withDefault(0, integer),
    /** Milliseconds since the epoch. */
    timestamp: withDefault(0, integer),
    version: withDefault('', text),
    categoryCode: named('category_code', withDefault('', text)),
  }),
)
export type TemplateCacheData = Decoded<typeof TemplateCacheData>

const prefix = 'template_list_cache_'
const lifetime = 7_200_000
const mostInMemory = 10

/** Lists of templates that outlive the app's closing, for two hours each. */
export class TemplateCacheService {
  private readonly memory = new Map<string, TemplateCacheData>()

  static get instance(): TemplateCacheService {
    return locator.put(TemplateCacheService, () => new TemplateCacheService())
  }

  /** Without a category, the list of all templates. */
  getCachedTemplates(categoryCode = 'all'): TemplateCacheData | undefined {
    const { storage } = locator.find(StorageService)
    const key = prefix + categoryCode
    const known = this.memory.get(key) ?? TemplateCacheData.read(valueIn(String(storage.get(key))))
    if (known && Date.now() - known.timestamp <= lifetime) {
      this.keep(key, known)
      return known
    }
    this.memory.delete(key)
    storage.remove(key)
    return undefined
  }

  /** The categories of which there are lists. */
  getAllStorageKeys(): string[] {
    const keys = locator.find(StorageService).storage.keys()
    return keys.filter((key) => key.startsWith(prefix)).map((key) => key.slice(prefix.length))
  }

  /** The oldest list makes room. */
  private keep(key: string, data: TemplateCacheData): void {
    if (!this.memory.has(key) && this.memory.size >= mostInMemory) {
      const [oldest] = [...this.memory].sort(([, a], [, b]) => a.timestamp - b.timestamp)
      this.memory.delete(oldest![0])
    }
    this.memory.set(key, data)
  }
}
