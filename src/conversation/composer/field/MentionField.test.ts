/*
 * Tests MentionField against a minimal fake textarea, driven the way a keyboard would: the
 * textarea changes first, then the field is told. Texts are written with "|" for the caret, both
 * as input and as expected result. Corrections of half-deleted mentions are delayed, so tests run
 * the fake timers before looking at them.
 */
import { runInAction } from 'mobx'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { insertedText } from './insertedText'
import { MentionField } from './MentionField'

// Lets a test decide whether the delayed correction fires before the next input.
beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const ann = { id: '1', name: 'Ann' }
const annLee = { id: '2', name: 'Ann Lee' }
const otherAnn = { id: '3', name: 'Ann' }

/** Creates a field with this text, in which "|" marks the caret. `type` changes it the way a keyboard does. */
function createField(text: string, mentions = [ann]) {
  // Has just the members that the field uses here. Setting `scrollTop` simply adds a property.
  const textarea = {
    value: '',
    selectionStart: 0,
    setSelectionRange(start: number) {
      this.selectionStart = start
    },
  }
  const field = new MentionField()
  // Set before attaching, so that `attachTextarea` copies the text. The caret is placed afterwards
  // by hand, at the end if there is no marker.
  field.setText(text.replace('|', ''), mentions)
  field.attachTextarea(textarea as unknown as HTMLTextAreaElement)
  textarea.selectionStart = text.includes('|') ? text.indexOf('|') : text.length
  return {
    field,
    // `typed` needs a "|", since without one the caret would become -1. Both properties are set
    // first because `handleInput` reads them.
    type(typed: string) {
      textarea.value = typed.replace('|', '')
      textarea.selectionStart = typed.indexOf('|')
      field.handleInput()
    },
    // Also checks that the field and the textarea hold the same text.
    get shown() {
      const { value, selectionStart: caret } = textarea
      expect(field.text).toBe(value)
      return `${value.slice(0, caret)}|${value.slice(caret)}`
    },
    // Joins ids rather than names, which tells the two users called Ann apart.
    get names() {
      return field.mentions.map(({ id }) => id).join()
    },
  }
}

test.each([
  // Deletions
  ['deleting the space after a mention', 'hi @Ann ', 'hi @Ann|', 'hi |', ''],
  ['deleting a letter of a mention', 'hi @Ann bye', 'hi @A|n bye', 'hi |bye', ''],
  ['deleting a mention and more', 'hi @Ann bye', 'hi| bye', 'hi |bye', ''],
  ['deleting everything', 'hi @Ann bye', '|', '|', ''],
  ['deleting a letter in front of a mention', 'hi @Ann ', 'hi|@Ann ', 'hi|@Ann ', '1'],
  ['deleting a letter after a mention', '@Ann ok', '@Ann o|', '@Ann o|', '1'],
  // Replacements
  ['replacing everything', 'hi @Ann bye', 'x|', 'x|', ''],
  ['replacing a name with a shorter word', 'hi @Ann ', 'hi @Al| ', 'hi @Al| ', ''],
  ['converting kana to kanji', '@Ann かんじ', '@Ann 漢字|', '@Ann 漢字|', '1'],
  ['replacing the space after a mention with a period', '@Ann ', '@Ann. |', '@Ann. |', '1'],
  ['making a name longer', '@Ann ', '@Anna| ', '@Anna| ', ''],
])('%s: $1 → $3', (_, before, typed, after, names) => {
  const keyboard = createField(before)
  keyboard.type(typed)
  vi.runAllTimers()
  expect([keyboard.shown, keyboard.names]).toEqual([after, names])
})

test('keeps the mention when the keyboard replaces a word by deleting it first', () => {
  const keyboard = createField('hi @Ann |')
  keyboard.type('hi @Ann|')
  keyboard.type('hi @Ann. |')
  vi.runAllTimers()
  expect([keyboard.shown, keyboard.names]).toEqual(['hi @Ann. |', '1'])
})

test('deletes only one letter of a mention that was typed by hand', () => {
  const keyboard = createField('hi @Ann |', [])
  // `getMentionableUsers` is observable, so it is replaced in an action.
  runInAction(() => {
    keyboard.field.getMentionableUsers = () => [ann]
  })
  keyboard.type('hi @Ann|')
  vi.runAllTimers()
  expect([keyboard.shown, keyboard.names]).toEqual(['hi @Ann|', '1'])
})

test('correcting a changed name restores its mention', () => {
  const keyboard = createField('@Ann |')
  keyboard.type('@Annx| ')
  expect(keyboard.names).toBe('')
  keyboard.type('@Annie| ')
  keyboard.type('@Ann| ')
  expect(keyboard.names).toBe('1')
})

test('mentions the user with the longest matching name', () => {
  const keyboard = createField('@Ann Lee @Ann |', [ann, annLee, otherAnn])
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
])('"%s" mentions $1', (text, names) => {
  const users = ['Ana', 'Zorvi', 'Ana Maria', 'さくら', '민수'].map((name) => ({ id: name, name }))
  const { field } = createField(text, [])
  runInAction(() => {
    field.getMentionableUsers = () => users
  })
  expect(field.mentions.map(({ name }) => name).join(' ')).toBe(names)
})

test('returns to the lower textarea when the same conversation is closed on top of it', () => {
  const { field, type } = createField('one', [])
  const upperTextarea = { value: '' } as HTMLTextAreaElement
  const close = field.attachTextarea(upperTextarea)
  upperTextarea.value = 'one two'
  field.handleInput()
  // Detaching the upper textarea writes the current text into the lower one, which receives the
  // input from then on.
  close()
  expect(field.text).toBe('one two')
  type('one two three|')
  expect(field.text).toBe('one two three')
})

test('mentions picked users even in text that looks like an email address or a URL', () => {
  expect(createField('thanks@anna.k and home/@Ann ', [{ id: '4', name: 'anna.k' }, ann]).names).toBe('4,1')
})

test('forgets picked mentions when all text is deleted', () => {
  const keyboard = createField('@Ann |')
  keyboard.type('|')
  keyboard.type('https://example.com/@ann|')
  expect(keyboard.names).toBe('')
})

test.each([
  ['@Ann متى نلتقي؟', 'rtl'],
  ['@Ann @Ann hi, what does متى mean?', undefined],
  ['متى نلتقي؟ @Ann', undefined],
  ['@Ann \nمتى نلتقي؟', undefined],
])('sets the direction of "%s" by its words, not by a name: $1', (text, direction) => {
  expect(createField(text).field.direction).toBe(direction)
})

test('highlights a mention together with the text that affects its position', () => {
  expect(createField('@Ann 5 minutes\nand Ben').field.highlightParts).toEqual(['', '@Ann', ''])
  // Arabic anywhere in the text extends the last part to the end of the line, but not beyond the
  // line break.
  expect(createField('@Ann 5 دقائق\nوصلت').field.highlightParts).toEqual(['', '@Ann', ' 5 دقائق'])
})

test('inserts a mention at the caret', () => {
  const keyboard = createField('one |two', [])
  // The caret is at 4 and the inserted text has 5 characters, so the caret ends up at 9.
  keyboard.field.insert('@Ann ', ann)
  expect([keyboard.shown, keyboard.names]).toEqual(['one @Ann |two', '1'])
})

// A replacement counts as an insertion of the new part, while a pure deletion yields an empty
// string.
test.each([
  ['hi', 'hi@', '@'],
  ['hi there', 'hi @there', '@'],
  ['abc', 'aXYZc', 'XYZ'],
  ['@', '@@', '@'],
  ['abc', 'abc', ''],
  ['abc', 'ab', ''],
])('changing %j to %j inserted %j', (previous, next, inserted) => {
  expect(insertedText(previous, next)).toBe(inserted)
})
