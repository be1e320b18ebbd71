import { Dexie, type Table } from 'dexie'
import { missingInteger } from '../core/json/missingInteger'
import type { Service } from '../core/ServiceLocator'
import { appDatabaseName } from './appDatabaseName'
import { type Collection, collections, type Row, type RowClass } from './collections'

/**
 * Owns the phone's object database, which all accounts on this phone share. Until it's open, everything except
 * `initCompleter` throws.
 */
export class DBManager implements Service {
  /** Resolves when the database is open. Stays pending if it can't be opened. */
  readonly initCompleter: Promise<void>
  private resolveInit!: () => void
  private database?: Dexie
  private isOpening = false
  private readonly inMemoryRows = new Map<string, readonly Row[]>()

  /** @param onFailure called if the database can't be opened at startup */
  constructor(private readonly onFailure: () => void = () => {}) {
    this.initCompleter = new Promise((resolve) => {
      this.resolveInit = resolve
    })
  }

  onInit(): void {
    this.initDB().then(
      () => console.debug('📦 [DBManager] The database is initialized'),
      (error) => {
        console.error(`📦 [DBManager] The database could not be initialized: ${error}`)
        this.onFailure()
      },
    )
  }

  onClose(): void {
    if (!this.isOpen) return
    console.debug(`📦 [DBManager] Closing ${this.isar.name}`)
    this.isar.close()
  }

  /** Opens the database. Does nothing if one is already open or opening, whatever its name. */
  async initDB(dbName = appDatabaseName()): Promise<void> {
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

  /** For reading only. The methods below handle writes, including conflicts and the rows in memory. */
  collection<T extends Row>(type: RowClass<T>): Table<T, number> {
    return this.isar.table(collectionOf(type).name)
  }

  /** Synchronous access to the collections with `isKeptInMemory`. Empty before the database is open. */
  rowsInMemory<T extends Row>(type: RowClass<T>): readonly T[] {
    return (this.inMemoryRows.get(collectionOf(type).name) ?? []) as readonly T[]
  }

  /** Inserts a new row and sets its id, or replaces the row with the same id. */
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
      const rowIds: number[] = []
      for (const row of rows) {
        if (replaceOnConflict) await deleteConflictingRow(table, row, replaceOnConflict)
        rowIds.push(await table.put(row.id === missingInteger ? { ...row, id: undefined } : row))
      }
      return rowIds
    })
    // Set the ids only now, so that rows stay new if the transaction fails.
    for (const [index, row] of rows.entries()) row.id = ids[index]!
    return rows
  }

  /** Like `addOrUpdate`, but replaces the row with the same value in the unique `index`, and keeps its id. */
  async addOrUpdateWithIndex<T extends Row>(row: T, index: keyof T & string): Promise<T> {
    return this.transaction(row.constructor as RowClass<T>, async (table) => {
      const stored = await table.get({ [index]: row[index] })
      if (stored) row.id = stored.id
      return this.addOrUpdate(row)
    })
  }

  /**
   * Runs reads and writes of one collection in a transaction: all of it is stored or nothing, with no other write in
   * between. `work` may only await database operations.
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

async function deleteConflictingRow<T extends Row>(
  table: Table<T, number>,
  row: T,
  fields: readonly string[],
) {
  const key = Object.fromEntries(fields.map((field) => [field, row[field as keyof T]]))
  // Rows with an undefined value aren't in the index.
  if (Object.values(key).includes(undefined as never)) return
  const conflictingRow = await table.get(key)
  if (conflictingRow && conflictingRow.id !== row.id) await table.delete(conflictingRow.id)
}
