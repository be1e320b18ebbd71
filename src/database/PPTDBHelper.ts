/*
 * Stores slide decks, one row per `pptId`, and keeps the page sizes as a JSON string in that row.
 * Reads go through `getPPTData`, and `jsonToPageSizeMap` turns the string back into a map. Both
 * writers read the row and write it back in one transaction, so that overlapping calls build on
 * each other's result.
 */
import { locator } from '../core/ServiceLocator'
import { DBManager } from './DBManager'
import { PPTPageData } from './PPTPageData'

export interface PageSize {
  width: number
  height: number
}

/** By page index. */
export type PageSizeMap = Map<number, PageSize>

export const PPTDBHelper = {
  async getPPTData(pptId: string): Promise<PPTPageData | undefined> {
    return locator.find(DBManager).collection(PPTPageData).get({ pptId })
  },

  async getPageHtml(pptId: string): Promise<string | undefined> {
    return (await PPTDBHelper.getPPTData(pptId))?.pageHtml
  },

  async getPageSizeMap(pptId: string): Promise<PageSizeMap> {
    return jsonToPageSizeMap((await PPTDBHelper.getPPTData(pptId))?.pageSizeJson)
  },

  /** Stores the deck, with all its page sizes. `updatePageSize` changes just one. */
  async upsertPPTData(
    pageHtml: string,
    pageSizes: PageSizeMap,
    pptId: string,
    totalPage: number,
  ): Promise<void> {
    const manager = locator.find(DBManager)
    const updatedAt = new Date()
    const pageSizeJson = pageSizeMapToJson(pageSizes)
    await manager.transaction(PPTPageData, async () => {
      const stored = await PPTDBHelper.getPPTData(pptId)
      const createdAt = stored ? stored.createdAt : updatedAt
      // This row has no id yet, so the stored one is matched by `pptId`. The unique index on
      // `pptId` would otherwise reject a second row for the deck.
      await manager.addOrUpdateWithIndex(
        new PPTPageData({ pptId, pageHtml, pageSizeJson, totalPage, createdAt, updatedAt }),
        'pptId',
      )
    })
  },

  /** Changes the size of one page. Does nothing if the deck isn't stored. */
  async updatePageSize(pageIndex: number, pptId: string, size: PageSize): Promise<void> {
    const manager = locator.find(DBManager)
    await manager.transaction(PPTPageData, async () => {
      const deck = await PPTDBHelper.getPPTData(pptId)
      if (!deck) return
      // If the stored JSON is invalid, the map starts out empty and only this page's size is kept.
      const pageSizes = jsonToPageSizeMap(deck.pageSizeJson).set(pageIndex, size)
      deck.pageSizeJson = pageSizeMapToJson(pageSizes)
      deck.updatedAt = new Date()
      await manager.addOrUpdate(deck)
    })
  },
}

function pageSizeMapToJson(pageSizes: PageSizeMap): string {
  const pages = [...pageSizes].map(([index, { width, height }]) => [index, { width, height }])
  return JSON.stringify(Object.fromEntries(pages))
}

/** Returns no sizes if a width, height or index is invalid, because they're measured again when the deck is shown. */
function jsonToPageSizeMap(json?: string): PageSizeMap {
  const pageSizes: PageSizeMap = new Map()
  let pages: unknown
  try {
    pages = JSON.parse(json || '{}')
  } catch {
    return pageSizes
  }
  if (!isObject(pages)) return pageSizes
  for (const [index, size] of Object.entries(pages)) {
    if (!isObject(size)) continue
    const { width, height } = size
    // Returns a new map, because `pageSizes` may already hold earlier pages. The index must be a
    // whole number: "3" passes, "1.5" and "two" don't.
    if (!/^-?\d+$/.test(index) || typeof width !== 'number' || typeof height !== 'number') return new Map()
    pageSizes.set(Number(index), { width, height })
  }
  return pageSizes
}

/**
 * Excludes null and arrays, whose `typeof` is also 'object'. Otherwise `[{"width":1,"height":2}]`
 * would be read as the size of page 0.
 */
function isObject(value: unknown): value is Record<string, unknown> {
  return typeof value === 'object' && value !== null && !Array.isArray(value)
}
