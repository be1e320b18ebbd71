import {
  type Decoded,
  integer,
  listOf,
  named,
  parseJson,
  recordOf,
  strictly,
  text,
  withDefault,
} from '../../core/json/Codec'
import { locator } from '../../core/ServiceLocator'
import { StorageService } from '../../core/StorageService'
import { TemplateListItemModel } from '../../model/template/TemplateListItemModel'

/** The templates of one category, as the back end last sent them. */
const TemplateCacheData = strictly(
  recordOf({
    templates: withDefault([], listOf({ read: TemplateListItemModel.read })),
    total: withDefault(0, integer),
    /** In ms since the epoch. */
    timestamp: withDefault(0, integer),
    version: withDefault('', text),
    categoryCode: named('category_code', withDefault('', text)),
  }),
)
export type TemplateCacheData = Decoded<typeof TemplateCacheData>

const storageKeyPrefix = 'template_list_cache_'
const cacheLifetimeMs = 7_200_000
const maxListsInMemory = 10

/** Caches lists of templates for two hours, even if the app is closed in the meantime. */
export class TemplateCacheService {
  private readonly memoryCache = new Map<string, TemplateCacheData>()

  static get instance(): TemplateCacheService {
    return locator.put(TemplateCacheService, () => new TemplateCacheService())
  }

  /** Returns the cached list of a category, or the one of all templates. Undefined if it's older than two hours. */
  getCachedTemplates(categoryCode = 'all'): TemplateCacheData | undefined {
    const { storage } = locator.find(StorageService)
    const key = storageKeyPrefix + categoryCode
    const cached = this.memoryCache.get(key) ?? TemplateCacheData.read(parseJson(String(storage.get(key))))
    if (cached && Date.now() - cached.timestamp <= cacheLifetimeMs) {
      this.cacheInMemory(key, cached)
      return cached
    }
    this.memoryCache.delete(key)
    storage.remove(key)
    return undefined
  }

  /** The categories that have a cached list. */
  getAllStorageKeys(): string[] {
    const keys = locator.find(StorageService).storage.keys()
    return keys
      .filter((key) => key.startsWith(storageKeyPrefix))
      .map((key) => key.slice(storageKeyPrefix.length))
  }

  /** Replaces the oldest list if the cache is full. */
  private cacheInMemory(key: string, data: TemplateCacheData): void {
    if (!this.memoryCache.has(key) && this.memoryCache.size >= maxListsInMemory) {
      const [oldest] = [...this.memoryCache].sort(([, a], [, b]) => a.timestamp - b.timestamp)
      this.memoryCache.delete(oldest![0])
    }
    this.memoryCache.set(key, data)
  }
}
