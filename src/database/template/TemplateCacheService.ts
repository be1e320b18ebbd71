import { JsonFields } from '../../core/json/JsonFields'
import { locator } from '../../core/ServiceLocator'
import { StorageService } from '../../core/StorageService'
import { TemplateListItemModel } from '../../model/template/TemplateListItemModel'

/** The templates of one category, as the back end listed them at some time. */
export interface TemplateCacheData {
  templates: TemplateListItemModel[]
  total: number
  /** Milliseconds since the epoch. */
  timestamp: number
  version: string
  categoryCode: string
}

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
    const known = this.memory.get(key) ?? read(storage.get(key))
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

/** Undefined for what can't be read. */
function read(stored: unknown): TemplateCacheData | undefined {
  try {
    const fields = new JsonFields(JSON.parse(String(stored)))
    return {
      templates: (fields.list('templates') ?? []).map(TemplateListItemModel.fromJson),
      total: fields.integer('total') ?? 0,
      timestamp: fields.integer('timestamp') ?? 0,
      version: fields.text('version') ?? '',
      categoryCode: fields.text('category_code') ?? '',
    }
  } catch {
    return undefined
  }
}
