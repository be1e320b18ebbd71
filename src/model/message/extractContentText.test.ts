/*
 * Checks which part of a JSON text is chosen as readable, and that other texts come back as they
 * are.
 */
import { expect, test } from 'vitest'
import { extractContentText } from './extractContentText'

/**
 * Only 'A' and 'B' are usable; the bare string and the numeric content are skipped.
 */
const tasks = [{ content: 'A' }, 'odd', { content: 5 }, { content: 'B' }]

// In the fourth case, new tasks without content lead back to the whole text, not to the link.
test.each([
  [{ add_task_items: tasks, link_content: 'link' }, 'A；B'],
  [{ add_task_items: [], link_content: 'link', update_task_items: tasks }, 'link'],
  [{ update_task_items: tasks }, 'A；B'],
  [{ add_task_items: [{ title: 'A' }], link_content: 'link' }, undefined],
  [{ update_task_items: [] }, undefined],
  [['plain'], undefined],
])('%j reads as %s', (content, expected) => {
  const text = JSON.stringify(content)
  // An expected undefined stands for the unchanged JSON text.
  expect(extractContentText(text)).toBe(expected ?? text)
})

test("returns texts unchanged that aren't JSON objects", () => {
  expect(['', 'null', '{broken', 'Hello'].map(extractContentText)).toEqual(['', 'null', '{broken', 'Hello'])
})
