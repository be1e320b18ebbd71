/*
 * Runs `DBManager` on an in-memory IndexedDB, from the guards before opening to conflicts and
 * stored games. The first import installs the global that Dexie picks up when it loads, so it has
 * to stay above the others. The tests after the first use database names of their own, which keeps
 * their rows apart.
 */
import 'fake-indexeddb/auto'
import { expect, test } from 'vitest'
import { missingInteger } from '../core/json/missingInteger'
import { GameListModel } from '../model/game/GameListModel'
import { collections } from './collections'
import { DBManager } from './DBManager'
import { Group } from './Group'
import { FilterGameIds } from './template/FilterGameIds'
import { TemplateCategory } from './template/TemplateCategory'

async function open(name: string) {
  const manager = new DBManager()
  await manager.initDB(name)
  return manager
}

test('every access throws until the database is open', async () => {
  const manager = new DBManager()
  const notOpen = /^The database is not open yet/
  expect(() => manager.isar).toThrow(notOpen)
  expect(() => manager.collection(Group)).toThrow(notOpen)
  await expect(manager.addOrUpdate(new Group())).rejects.toThrow(notOpen)

  // `onInit` marks the database as opening before its first await, so the next `initDB` returns at
  // once without opening anything.
  manager.onInit()
  await manager.initDB('production')
  expect(() => manager.collection(Group)).toThrow(notOpen)
  await manager.initCompleter
  await manager.initDB('production')

  expect(manager.isar.name).toBe('ZorviDB')
  expect(manager.isar.tables.map(({ name }) => name).sort()).toEqual(
    collections.map(({ name }) => name).sort(),
  )
  // Neither call with 'production' created a database. This list is complete only while no other
  // test has opened one, so the test has to run first.
  expect((await indexedDB.databases()).map(({ name }) => name)).toEqual(['ZorviDB'])
})

test('reports that the database failed to open, and can still open it later', async () => {
  const manager = new DBManager()
  const { open } = IDBFactory.prototype
  // Makes each attempt to open a database fail until the `finally` block puts the real method
  // back.
  IDBFactory.prototype.open = () => {
    throw new Error('no room')
  }
  try {
    await expect(manager.initDB('Full')).rejects.toThrow('no room')
    // `onInit` returns nothing to await, so the failure callback resolves the promise. If it
    // weren't called, the test would time out.
    await new Promise<void>((onFailure) => new DBManager(onFailure).onInit())
  } finally {
    IDBFactory.prototype.open = open
  }
  expect(manager.isOpen).toBe(false)

  // The failed attempt reset the opening flag, so the same manager can try again.
  await manager.initDB('Full')
  expect(manager.isOpen).toBe(true)
})

test('a new row gets its id with the first write and keeps it', async () => {
  const manager = await open('Ids')
  const group = new Group({ groupAgoraId: 'g1', groupName: 'Hikers' })
  expect(await manager.addOrUpdate(group)).toBe(group)
  const { id } = group
  expect(id).not.toBe(missingInteger)

  group.groupName = 'Climbers'
  await manager.addOrUpdate(group)
  expect(await manager.collection(Group).toArray()).toEqual([group])
  expect(await manager.collection(Group).get(id)).toBeInstanceOf(Group)

  // Starts without an id and takes over the one stored for 'g1', so the row is replaced instead of
  // breaking the unique index.
  const renamed = new Group({ groupAgoraId: 'g1', groupName: 'Swimmers' })
  await manager.addOrUpdateWithIndex(renamed, 'groupAgoraId')
  expect(await manager.collection(Group).toArray()).toEqual([
    new Group({ id, groupAgoraId: 'g1', groupName: 'Swimmers' }),
  ])
})

test('a duplicate key is rejected or replaces the old row, depending on the collection', async () => {
  const manager = await open('Keys')
  await manager.addOrUpdateAll([new TemplateCategory({ code: 'a' }), new TemplateCategory({ code: 'A' })])
  const duplicate = new TemplateCategory({ code: 'a' })
  // 'b' is written before 'a' collides, but the transaction undoes both: the count stays 2 and the
  // duplicate gets no id.
  await expect(manager.addOrUpdateAll([new TemplateCategory({ code: 'b' }), duplicate])).rejects.toThrow()
  expect(duplicate.id).toBe(missingInteger)
  expect(await manager.collection(TemplateCategory).count()).toBe(2)

  // Each list replaces the one before it because they share the code 'a', which leaves only the
  // third. The two rows without a code don't conflict with anything, so both stay.
  const lists = [['x'], [], ['y', null]].map((idList) => new FilterGameIds({ code: 'a', idList }))
  await manager.addOrUpdateAll([...lists, new FilterGameIds(), new FilterGameIds()])
  expect((await manager.collection(FilterGameIds).toArray()).map(({ idList }) => idList)).toEqual([
    ['y', null],
    undefined,
    undefined,
  ])
})

test('a stored game keeps its fields, except for the temporary isShowGameGifBg', async () => {
  const manager = await open('Games')
  const json = { game_id: 'g', game_background_image_size: { width: 1080 }, is_teen_mode: true }
  const game = GameListModel.fromJson(json)
  // Set before the write, so that reading back false shows that the flag didn't reach the
  // database.
  game.isShowGameGifBg = true
  await manager.addOrUpdate(game)

  const stored = await manager.collection(GameListModel).get({ gameId: 'g' })
  expect(stored).toMatchObject({
    gameBackgroundImageSize: { width: 1080 },
    gameContinueGroupId: '',
    gameIsTeenMode: true,
    isShowGameGifBg: false,
  })
  expect(JSON.parse(JSON.stringify(stored))).toMatchObject({ game_id: 'g', game_icon: null })
  expect(() => GameListModel.fromJson({ game_max_member: 2.5 })).toThrow(TypeError)
})
