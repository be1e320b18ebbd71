/*
 * Checks against a test database that overlapping writes keep every page size, and that a deck
 * keeps its id and creation date when it's stored again. A table of JSON strings then covers what
 * is dropped on reading. Each test opens the database before it calls the helper, which finds it
 * through the service locator.
 */
import { expect, test } from 'vitest'
import { PPTDBHelper } from './PPTDBHelper'
import { PPTPageData } from './PPTPageData'
import { openTestDatabase } from './testing/testDatabase'

const size = (width: number, height: number) => ({ width, height })

test('keeps the size of every page, and the creation date when a deck is stored again', async () => {
  await openTestDatabase()
  await PPTDBHelper.updatePageSize(0, 'deck', size(1, 1))
  expect(await PPTDBHelper.getPageSizeMap('deck')).toEqual(new Map())

  PPTDBHelper.upsertPPTData('<p>1</p>', new Map([[0, size(1280, 720)]]), 'deck', 3)
  // The three calls overlap, and page 0 replaces its height of 720 with 0.5, so a lost update
  // would show up as a missing page or the old height.
  await Promise.all([1, 2, 0].map((page) => PPTDBHelper.updatePageSize(page, 'deck', size(1280, page + 0.5))))
  expect(await PPTDBHelper.getPageSizeMap('deck')).toEqual(
    new Map([0, 1, 2].map((page) => [page, size(1280, page + 0.5)])),
  )

  const first = (await PPTDBHelper.getPPTData('deck'))!
  await PPTDBHelper.upsertPPTData('<p>2</p>', new Map(), 'deck', 4)
  const second = (await PPTDBHelper.getPPTData('deck'))!
  expect(second).toMatchObject({ id: first.id, createdAt: first.createdAt, pageSizeJson: '{}', totalPage: 4 })
  expect(await PPTDBHelper.getPageHtml('deck')).toBe('<p>2</p>')
})

// One bad width, height or index discards the valid sizes too, but an entry that isn't an object,
// such as the 5 for page 1, is just skipped.
test.each([
  [undefined, []],
  ['', []],
  ['{', []],
  ['[{"width":1,"height":2}]', []],
  ['{"3":{"width":10,"height":20}}', [[3, size(10, 20)]]],
  ['{"1":5,"2":{"width":1.5,"height":2}}', [[2, size(1.5, 2)]]],
  ['{"1":{"width":1,"height":2},"two":{"width":1,"height":2}}', []],
  ['{"1":{"width":1,"height":2},"2":{"width":1}}', []],
] as const)('reads page sizes stored as %s → $1', async (pageSizeJson, sizes) => {
  const manager = await openTestDatabase()
  await manager.addOrUpdateWithIndex(new PPTPageData({ pptId: 'other', pageSizeJson }), 'pptId')
  expect([...(await PPTDBHelper.getPageSizeMap('other'))]).toEqual(sizes)
})
