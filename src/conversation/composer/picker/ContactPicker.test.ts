/*
 * Tests which users a picker lists, whom Enter takes and when the search counts as over, with a
 * real `MentionField` and `MentionSearch` behind the picker. The picker tests go through `open`,
 * which writes an "@" into a field and waits until there are groups; after that they write queries
 * through the picker and read its state. The last two tests call `letterAt` directly.
 */
import { runInAction } from 'mobx'
import { expect, test, vi } from 'vitest'
import { MentionField } from '../field/MentionField'
import { MentionSearch } from '../field/MentionSearch'
import { ContactPicker } from './ContactPicker'
import { letterAt } from './letterAt'

const people = (...names: string[]) =>
  names.map((username) => ({ id: username, username, email: `${username}@mail` }))
const assistant = { id: '0', username: 'Zorvi', usernick: 'Buddy' }

async function open(...names: string[]) {
  const field = new MentionField()
  runInAction(() => {
    field.getMentionableUsers = () => ['Buddy', ...names].map((name) => ({ id: name, name }))
  })
  field.insert('hi @')
  // Must come after the insertion, because the constructor counts the "@" before the caret. In "hi
  // @" it finds one, so `atSignIndex` is 0 and the query starts at index 4.
  const typed = new MentionSearch(field)
  const picker = new ContactPicker(assistant, people(...names), typed)
  await vi.waitFor(() => expect(picker.groupedContacts.length).toBeGreaterThan(0))
  // The result starts with "assistant" or with nothing, so " Ben" with its leading space means
  // that Ben is listed and the assistant isn't.
  const found = (query: string) => {
    picker.search(query)
    const contacts = picker.filteredGroupedContacts.flatMap(({ contacts }) => contacts)
    return [picker.isAdministratorShown ? 'assistant' : '', ...contacts.map(({ username }) => username)].join(
      ' ',
    )
  }
  return { picker, found }
}

test('lists people under the first letters of their names', async () => {
  const { picker } = await open('adam', '张三', '123abc', 'émile', 'Amy', '', 'bob')
  const groups = picker.groupedContacts.map(({ letter, contacts }) =>
    [letter, ...contacts.map(({ username }) => username)].join(' '),
  )
  // The double space after "#" comes from the member whose name is empty.
  expect(groups).toEqual(['#  123abc émile', 'A Amy adam', 'B bob', 'Z 张三'])
})

test('finds people by what they are called, also in Latin letters', async () => {
  const { picker, found } = await open('张三', 'Ben', '0123')
  expect(found(' BEN ')).toBe(' Ben')
  expect([found('zs'), found('zhangsan')]).toEqual([' 张三', ' 张三'])
  // Forms that a keyboard writes while it composes a Chinese name. Neither the space nor the
  // apostrophe may end the search.
  for (const composed of ['zhang san', "zhang's"]) {
    expect([found(composed), picker.shouldClose]).toEqual([' 张三', false])
  }
  expect([found('zo r'), picker.shouldClose]).toEqual(['assistant', false])
  expect(found('12')).toBe(' 0123')
  expect([found('buddy'), picker.isEmpty]).toEqual(['assistant', false])
  expect([found('nobody'), picker.isEmpty]).toEqual(['', true])
  expect(found('  ')).toBe('assistant 0123 Ben 张三')
})

test.each([
  // Still looking for somebody
  ['', false],
  ['an', false],
  ['ana ', false],
  ['Ana Mar', false],
  ['Maria ', false],
  ['ben@ma', false],
  // Found, and gone on
  ['buddy ', true],
  ['Buddy, ', true],
  ['Buddy猫', true],
  ['Ana makes', true],
  ['Ana Maria ', true],
  // Nobody is meant
  [' 5 pm', true],
  ['home', false],
  ['home now', true],
])('behind "@", "%s" ends the search: %s', async (typed, expected) => {
  const { picker } = await open('Ana', 'Ana Maria', 'Ben')
  picker.search(typed)
  expect(picker.shouldClose).toBe(expected)
})

test('Enter means whoever has just this name, else the first who is written so', async () => {
  const { picker } = await open('Aben', 'Ada', 'Ben ', "D'Angelo", '기민', '김수')
  // "Ben " ends in a space, and still "ben" has to count as exactly this name, ahead of "Aben",
  // which is listed earlier.
  picker.search('ben')
  expect(picker.bestMatch).toMatchObject({ id: 'Ben ' })
  picker.search('be')
  expect(picker.bestMatch).toMatchObject({ id: 'Aben' })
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
])('a finger at %i means %s', (y, letter) => {
  // Positions outside the strip mean its first or last letter. Each letter has a share of 100 px,
  // but A already gives way to B around 50.
  expect(letterAt(y, 400, ['A', 'B', 'C', 'D'])).toBe(letter)
})

test('a strip without letters means nothing', () => {
  expect(letterAt(10, 400, [])).toBeUndefined()
})
