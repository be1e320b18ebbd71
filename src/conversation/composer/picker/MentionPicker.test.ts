/*
 * Tests the grouping, filtering, closing and Enter choice of `MentionPicker` against a real field
 * and query, so a search changes the field's text as it does in the composer. `open` prepares the
 * three objects in the order they depend on each other. The index of letters is tested separately,
 * through `letterAt`.
 */
import { runInAction } from 'mobx'
import { expect, test, vi } from 'vitest'
import { MentionField } from '../field/MentionField'
import { MentionQuery } from '../field/MentionQuery'
import { letterAt } from './letterAt'
import { MentionPicker } from './MentionPicker'

const createUsers = (...names: string[]) =>
  names.map((username) => ({ id: username, username, email: `${username}@mail` }))
const assistant = { id: '0', username: 'Zorvi', usernick: 'Buddy' }

async function open(...names: string[]) {
  const field = new MentionField()
  runInAction(() => {
    // "Buddy" is included because `isNameComplete` relies on the names that the field recognizes,
    // and the assistant's nickname has to count as one.
    field.getMentionableUsers = () => ['Buddy', ...names].map((name) => ({ id: name, name }))
  })
  field.insert('hi @')
  const mentionQuery = new MentionQuery(field)
  const picker = new MentionPicker(assistant, createUsers(...names), mentionQuery)
  // With a Chinese name among the users, the list stays empty until the pinyin has loaded. The
  // wait needs at least one name, or it would time out.
  await vi.waitFor(() => expect(picker.groupedContacts.length).toBeGreaterThan(0))
  const search = (query: string) => {
    picker.search(query)
    const contacts = picker.filteredGroupedContacts.flatMap(({ contacts }) => contacts)
    return [picker.isAdministratorShown ? 'assistant' : '', ...contacts.map(({ username }) => username)].join(
      ' ',
    )
  }
  return { picker, search }
}

test('groups users by the first letter of their names', async () => {
  const { picker } = await open('adam', '张三', '123abc', 'émile', 'Amy', '', 'bob')
  const groups = picker.groupedContacts.map(({ letter, contacts }) =>
    [letter, ...contacts.map(({ username }) => username)].join(' '),
  )
  expect(groups).toEqual(['#  123abc émile', 'A Amy adam', 'B bob', 'Z 张三'])
})

test('finds users by name, and Chinese names by their pinyin', async () => {
  const { picker, search } = await open('张三', 'Ben', '0123')
  expect(search(' BEN ')).toBe(' Ben')
  expect([search('zs'), search('zhangsan')]).toEqual([' 张三', ' 张三'])
  // Both contain a separator that the pinyin "zhangsan" lacks. `matchesQuery` also tries the query
  // without it, and since that finds someone, `shouldClose` stays false despite the space.
  for (const composed of ['zhang san', "zhang's"]) {
    expect([search(composed), picker.shouldClose]).toEqual([' 张三', false])
  }
  expect([search('zo r'), picker.shouldClose]).toEqual(['assistant', false])
  expect(search('12')).toBe(' 0123')
  expect([search('buddy'), picker.isEmpty]).toEqual(['assistant', false])
  expect([search('nobody'), picker.isEmpty]).toEqual(['', true])
  // Only spaces are no search once trimmed, so everybody is listed.
  expect(search('  ')).toBe('assistant 0123 Ben 张三')
})

test.each([
  // May still match someone
  ['', false],
  ['an', false],
  ['ana ', false],
  ['Ana Mar', false],
  ['Maria ', false],
  ['ben@ma', false],
  // A full name and more text
  ['buddy ', true],
  ['Buddy, ', true],
  ['Buddy猫', true],
  ['Ana makes', true],
  ['Ana Maria ', true],
  // Can't match anybody
  [' 5 pm', true],
  ['home', false],
  ['home now', true],
])('typing "%s" after "@" closes the list: %s', async (typed, expected) => {
  // After "Ana Mar", "Ana" already counts as a complete name, but the text also starts "Ana
  // Maria", so the list stays. "Ana makes" starts no name and closes it. "ben@ma" stays open
  // because it starts an email.
  const { picker } = await open('Ana', 'Ana Maria', 'Ben')
  picker.search(typed)
  expect(picker.shouldClose).toBe(expected)
})

test('Enter picks the exact match, or else the first name that contains the typed text', async () => {
  const { picker } = await open('Aben', 'Ada', 'Ben ', "D'Angelo", '기민', '김수')
  picker.search('ben')
  expect(picker.bestMatch).toMatchObject({ id: 'Ben ' })
  picker.search('be')
  expect(picker.bestMatch).toMatchObject({ id: 'Aben' })
  // Without its apostrophe the query is "da", which also matches "Ada", earlier in the list. The
  // text as typed is only in "D'Angelo", which therefore wins.
  picker.search("D'A")
  expect(picker.bestMatch).toMatchObject({ id: "D'Angelo" })
  picker.search('김')
  expect(picker.filteredGroupedContacts).toMatchObject([{ contacts: [{ id: '기민' }, { id: '김수' }] }])
  expect(picker.bestMatch).toMatchObject({ id: '김수' })
})

test.each([
  [-5, 'A'],
  [49, 'A'],
  [51, 'B'],
  [400, 'D'],
])('in an index of 400 px, position %i selects "%s"', (y, letter) => {
  expect(letterAt(y, 400, ['A', 'B', 'C', 'D'])).toBe(letter)
})

// `LetterIndex` relies on this: it ignores a position that has no letter.
test('an index without letters selects nothing', () => {
  expect(letterAt(10, 400, [])).toBeUndefined()
})
