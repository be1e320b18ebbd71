import { expect, test } from 'vitest'
import { ImagePickerController } from './ImagePickerController'

function start(maxCount: number) {
  const picker = new ImagePickerController({ maxCount, onSelected: () => {} })
  const state = () =>
    `${picker.slots.map((path) => path ?? '-').join('')}${picker.currentSlot}${picker.canSubmit ? ' done' : ''}`
  return { picker, state }
}

test('photos fill the slots one after the other, and a full row takes them in the current one', () => {
  const { picker, state } = start(3)
  const log = ['a', 'b', 'b', 'c', 'd', 'e'].map((photo) => {
    picker.togglePhoto(photo)
    return state()
  })
  expect(log).toEqual(['a--1', 'ab-2', 'a--1', 'ac-2', 'acd2 done', 'ace2 done'])

  picker.clearSlot(0)
  expect(state()).toBe('-ce0')
  picker.selectSlot(1)
  picker.togglePhoto('f')
  expect(state()).toBe('-fe0')
})

test('without slots there is nothing to choose', () => {
  const { picker, state } = start(0)
  picker.togglePhoto('a')
  expect(state()).toBe('0')
})
