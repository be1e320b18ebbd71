import { Dexie, type Table } from 'dexie'
import { unsetInteger } from '../core/json/unsetInteger'
import type { Service } from '../core/ServiceLocator'
import { type Collection, collections, type Row, type RowClass } from './collections'
import { databaseName } from './databaseName'

/**
 * Owns the phone's one object database, which holds the rows of every account that signs in here. Until it is open,
 * everything but `initCompleter` fails.
 */
export class DBManager implements Service {
  /** Resolves when the database is open; stays pending when it can't be opened. */
  readonly initCompleter: Promise<void>
  private resolveInit!: () => void
  private database?: Dexie
  private isOpening = false
  private readonly inMemoryRows = new Map<string, readonly Row[]>()

  /** @param onFailure the database that was to open with the app did not */
  constructor(private readonly onFailure: () => void = () => {}) {
    this.initCompleter = new Promise((resolve) => {
      this.resolveInit = resolve
    })
  }

  onInit(): void {
    this.initDB().then(
      () => console.debug('📦 [DBManager] The database is initialised'),
      (error) => {
        console.error(`📦 [DBManager] The database could not be initialised: ${error}`)
        this.onFailure()
      },
    )
  }

  onClose(): void {
    if (!this.isOpen) return
    console.debug(`📦 [DBManager] Closing ${this.isar.name}`)
    this.isar.close()
  }

  /** Does nothing while the database is open or being opened, whatever the name. */
  async initDB(dbName = databaseName()): Promise<void> {
    if (this.isOpen || this.isOpening) return
    this.isOpening = true
    try {
      const database = new Dexie(dbName, { chromeTransactionDurability: 'relaxed' })
      database
        .version(1)
        .stores(Object.fromEntries(collections.map(({ name, indexes }) => [name, `++id, ${indexes}`])))
      for (const { type, name } of collections)
        database.table(name).hook('reading', (row) => new type(row as never))
      await database.open()
      for (const { name, isKeptInMemory } of collections)
        if (isKeptInMemory) await this.loadIntoMemory(database, name)
      this.database = database
      this.resolveInit()
      console.debug('📦 [DBManager] initCompleter completed')
    } finally {
      this.isOpening = false
    }
  }

  get isOpen(): boolean {
    return this.database?.isOpen() ?? false
  }

  get isar(): Dexie {
    if (!this.database) throw new Error('The database is not open yet: wait for initCompleter')
    return this.database
  }

  /** For reading. Writes go through the writers below, which keep the rules of the collection. */
  collection<T extends Row>(type: RowClass<T>): Table<T, number> {
    return this.isar.table(collectionOf(type).name)
  }

  /** The rows of a mirrored collection, without waiting; none before the database is open. */
  rowsInMemory<T extends Row>(type: RowClass<T>): readonly T[] {
    return (this.inMemoryRows.get(collectionOf(type).name) ?? []) as readonly T[]
  }

  /** Stores a new row, which gets its id, or replaces the one with its id. */
  async addOrUpdate<T extends Row>(row: T): Promise<T> {
    await this.addOrUpdateAll([row])
    return row
  }

  async addOrUpdateAll<T extends Row>(rows: T[]): Promise<T[]> {
    const first = rows[0]
    if (!first) return rows
    const type = first.constructor as RowClass<T>
    const { replaceOnConflict } = collectionOf(type)
    const ids = await this.transaction(type, async (table) => {
      const ids: number[] = []
      for (const row of rows) {
        if (replaceOnConflict) await deleteConflictingRow(table, row, replaceOnConflict)
        ids.push(await table.put(row.id === unsetInteger ? { ...row, id: undefined } : row))
      }
      return ids
    })
    // Only now: a failed write leaves a new row new.
    for (const [index, row] of rows.entries()) row.id = ids[index]!
    return rows
  }

  /** Like `addOrUpdate`, but a stored row with the same value in the unique `index` is replaced and keeps its id. */
  async addOrUpdateWithIndex<T extends Row>(row: T, index: keyof T & string): Promise<T> {
    return this.transaction(row.constructor as RowClass<T>, async (table) => {
      const stored = await table.get({ [index]: row[index] })
      if (stored) row.id = stored.id
      return this.addOrUpdate(row)
    })
  }

  /**
   * Reads and writes of one collection as one unit: all of it is stored or nothing, and no other write comes between.
   * `work` may wait for the database only.
   */
  async transaction<T extends Row, R>(
    type: RowClass<T>,
    work: (table: Table<T, number>) => Promise<R>,
  ): Promise<R> {
    const table = this.collection(type)
    try {
      return await this.isar.transaction('rw', table, () => work(table))
    } finally {
      if (this.inMemoryRows.has(table.name)) await this.loadIntoMemory(this.isar, table.name)
    }
  }

  private async loadIntoMemory(database: Dexie, name: string): Promise<void> {
    this.inMemoryRows.set(name, await database.table(name).toArray())
  }
}

function collectionOf(type: unknown): Collection {
  const collection = collections.find((collection) => collection.type === type)
  if (!collection) throw new TypeError(`The database has no collection for ${type}`)
  return collection
}

/** Makes room in a unique index. */
async function deleteConflictingRow<T extends Row>(
  table: Table<T, number>,
  row: T,
  fields: readonly string[],
) {
  const key = Object.fromEntries(fields.map((field) => [field, row[field as keyof T]]))
  // A row without the value stands in no index.
  if (Object.values(key).includes(undefined as never)) return
  const twin = await table.get(key)
  if (twin && twin.id !== row.id) await table.delete(twin.id)
}
