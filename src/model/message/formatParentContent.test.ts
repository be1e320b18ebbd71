/*
 * Checks the text that `formatParentContent` gives for JSON with tasks or a link, and for texts
 * without them.
 */
import { expect, test } from 'vitest'
import { formatParentContent } from './formatParentContent'

/**
 * Contains two unusable items, which must leave no gap or extra separator in 'A；B'.
 */
const tasks = [{ content: 'A' }, 'odd', { content: 5 }, { content: 'B' }]

test.each([
  [{ add_task_items: tasks, link_content: 'link' }, 'A；B'],
  [{ add_task_items: [], link_content: 'link', update_task_items: tasks }, 'link'],
  [{ update_task_items: tasks }, 'A；B'],
  [{ add_task_items: [{ title: 'A' }], link_content: 'link' }, undefined],
  [{ update_task_items: [] }, undefined],
  [['plain'], undefined],
])('%j reads as %s', (content, expected) => {
  const text = JSON.stringify(content)
  // Where the table has undefined, the input itself is expected back.
  expect(formatParentContent(text)).toBe(expected ?? text)
})

test('other texts stay as they are', () => {
  expect(['', 'null', '{broken', 'Hello'].map(formatParentContent)).toEqual(['', 'null', '{broken', 'Hello'])
})
