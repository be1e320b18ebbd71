import { runInAction } from 'mobx'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { insertedText } from './insertedText'
import { MentionField } from './MentionField'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const ann = { id: '1', name: 'Ann' }
const annLee = { id: '2', name: 'Ann Lee' }
const otherAnn = { id: '3', name: 'Ann' }

/** A field with this text, whose "|" is the caret; `type` does to it what a keyboard does. */
function start(text: string, mentions = [ann]) {
  const textarea = {
    value: '',
    selectionStart: 0,
    setSelectionRange(start: number) {
      this.selectionStart = start
    },
  }
  const field = new MentionField()
  field.setText(text.replace('|', ''), mentions)
  field.attachTextarea(textarea as unknown as HTMLTextAreaElement)
  textarea.selectionStart = text.includes('|') ? text.indexOf('|') : text.length
  return {
    field,
    type(next: string) {
      textarea.value = next.replace('|', '')
      textarea.selectionStart = next.indexOf('|')
      field.handleInput()
    },
    get shown() {
      const { value, selectionStart: caret } = textarea
      expect(field.text).toBe(value)
      return `${value.slice(0, caret)}|${value.slice(caret)}`
    },
    get names() {
      return field.mentions.map(({ id }) => id).join()
    },
  }
}

test.each([
  // What somebody deletes, and what is left
  ['the blank behind a name', 'hi @Ann ', 'hi @Ann|', 'hi |', ''],
  ['a letter of a name', 'hi @Ann bye', 'hi @A|n bye', 'hi |bye', ''],
  ['a name and more', 'hi @Ann bye', 'hi| bye', 'hi |bye', ''],
  ['all', 'hi @Ann bye', '|', '|', ''],
  ['a letter in front of it', 'hi @Ann ', 'hi|@Ann ', 'hi|@Ann ', '1'],
  ['a letter behind it', '@Ann ok', '@Ann o|', '@Ann o|', '1'],
  // What somebody puts in place of something
  ['x for all', 'hi @Ann bye', 'x|', 'x|', ''],
  ['a shorter word for a name', 'hi @Ann ', 'hi @Al| ', 'hi @Al| ', ''],
  ['characters for their sounds', '@Ann かんじ', '@Ann 漢字|', '@Ann 漢字|', '1'],
  ['a full stop for the blank', '@Ann ', '@Ann. |', '@Ann. |', '1'],
  ['a longer name', '@Ann ', '@Anna| ', '@Anna| ', ''],
])('%s', (_, before, typed, after, names) => {
  const keyboard = start(before)
  keyboard.type(typed)
  vi.runAllTimers()
  expect([keyboard.shown, keyboard.names]).toEqual([after, names])
})

test('a word that the keyboard replaces in two steps takes no mention with it', () => {
  const keyboard = start('hi @Ann |')
  keyboard.type('hi @Ann|')
  keyboard.type('hi @Ann. |')
  vi.runAllTimers()
  expect([keyboard.shown, keyboard.names]).toEqual(['hi @Ann. |', '1'])
})

test('a name that was typed by hand goes letter by letter', () => {
  const keyboard = start('hi @Ann |', [])
  runInAction(() => {
    keyboard.field.getMentionableUsers = () => [ann]
  })
  keyboard.type('hi @Ann|')
  vi.runAllTimers()
  expect([keyboard.shown, keyboard.names]).toEqual(['hi @Ann|', '1'])
})

test('a name that is mended mentions again', () => {
  const keyboard = start('@Ann |')
  keyboard.type('@Annx| ')
  expect(keyboard.names).toBe('')
  keyboard.type('@Annie| ')
  keyboard.type('@Ann| ')
  expect(keyboard.names).toBe('1')
})

test('of names that begin alike the longer one is meant', () => {
  const keyboard = start('@Ann Lee @Ann |', [ann, annLee, otherAnn])
  expect(keyboard.names).toBe('2,1')
  expect(keyboard.field.highlightParts).toEqual(['', '@Ann Lee', ' ', '@Ann', ''])
  keyboard.type('@Ann Lee|@Ann ')
  vi.runAllTimers()
  expect([keyboard.shown, keyboard.names]).toEqual(['|@Ann ', '1'])
  keyboard.type('|')
  vi.runAllTimers()
  expect([keyboard.shown, keyboard.names]).toEqual(['|', ''])
})

test.each([
  ['@Zorvi draw a cat', 'Zorvi'],
  ['@zorvi, DRAW! And you, @ANA?', 'zorvi ANA'],
  ['ねえ＠Ｚｏｒｖｉ　猫を描いて', 'Ｚｏｒｖｉ'],
  ['@Zorvi猫を描いて。@さくらさんも', 'Zorvi さくら'],
  ['@민수야 안녕', '민수'],
  ['@Ana Maria and @Ana make soup', 'Ana Maria Ana'],
  ['@Ana Mariana @Anabel @ Ana', 'Ana'],
  ['mail me@ana.example or ana@zorvi.example', ''],
  ['hi@Zorvi. @Zorvi', 'Zorvi'],
])('"%s" mentions "%s"', (text, names) => {
  const people = ['Ana', 'Zorvi', 'Ana Maria', 'さくら', '민수'].map((name) => ({ id: name, name }))
  const { field } = start(text, [])
  runInAction(() => {
    field.getMentionableUsers = () => people
  })
  expect(field.mentions.map(({ name }) => name).join(' ')).toBe(names)
})

test('when the same conversation was open above itself, writing goes on below', () => {
  const { field, type } = start('one', [])
  const above = { value: '' } as HTMLTextAreaElement
  const close = field.attachTextarea(above)
  above.value = 'one two'
  field.handleInput()
  close()
  expect(field.text).toBe('one two')
  type('one two three|')
  expect(field.text).toBe('one two three')
})

test('whoever was picked is meant where an address could stand, too', () => {
  expect(start('thanks@anna.k and home/@Ann ', [{ id: '4', name: 'anna.k' }, ann]).names).toBe('4,1')
})

test('whoever was picked for a text that was deleted is not meant by the next one', () => {
  const keyboard = start('@Ann |')
  keyboard.type('|')
  keyboard.type('https://example.com/@ann|')
  expect(keyboard.names).toBe('')
})

test.each([
  ['@Ann متى نلتقي؟', 'rtl'],
  ['@Ann @Ann hi, what does متى mean?', undefined],
  ['متى نلتقي؟ @Ann', undefined],
  ['@Ann \nمتى نلتقي؟', undefined],
])('"%s" runs by its words, not by a name', (text, direction) => {
  expect(start(text).field.direction).toBe(direction)
})

test('a name is marked with all that moves it', () => {
  expect(start('@Ann 5 minutes\nand Ben').field.highlightParts).toEqual(['', '@Ann', ''])
  expect(start('@Ann 5 دقائق\nوصلت').field.highlightParts).toEqual(['', '@Ann', ' 5 دقائق'])
})

test('a mention goes to the caret', () => {
  const keyboard = start('one |two', [])
  keyboard.field.insert('@Ann ', ann)
  expect([keyboard.shown, keyboard.names]).toEqual(['one @Ann |two', '1'])
})

test.each([
  ['hi', 'hi@', '@'],
  ['hi there', 'hi @there', '@'],
  ['abc', 'aXYZc', 'XYZ'],
  ['@', '@@', '@'],
  ['abc', 'abc', ''],
  ['abc', 'ab', ''],
])('from %j to %j there came %j', (previous, next, inserted) => {
  expect(insertedText(previous, next)).toBe(inserted)
})
