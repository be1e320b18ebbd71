/*
 * Checks how taps on photos fill, free and replace slots, with the picker's state written as a
 * short string after each step.
 */
import { expect, test } from 'vitest'
import { ImagePickerController } from './ImagePickerController'

function createPicker(maxCount: number) {
  const picker = new ImagePickerController({ maxCount, onSelected: () => {} })
  /** For example "ab-2": photos a and b, an empty slot, and the index of the current slot. */
  const state = () =>
    `${picker.slots.map((path) => path ?? '-').join('')}${picker.currentSlot}${picker.canSubmit ? ' done' : ''}`
  return { picker, state }
}

test('photos fill the slots in order, and replace the current one when all are full', () => {
  const { picker, state } = createPicker(3)
  // The second tap on b frees slot 1 and makes it current, so c lands there. Once all are full,
  // slot 2 stays current, so e replaces d.
  const log = ['a', 'b', 'b', 'c', 'd', 'e'].map((photo) => {
    picker.togglePhoto(photo)
    return state()
  })
  expect(log).toEqual(['a--1', 'ab-2', 'a--1', 'ac-2', 'acd2 done', 'ace2 done'])

  picker.clearSlot(0)
  expect(state()).toBe('-ce0')
  picker.selectSlot(1)
  // f replaces c in the selected slot, although slot 0 is empty. Then the empty slot becomes
  // current.
  picker.togglePhoto('f')
  expect(state()).toBe('-fe0')
})

test('ignores taps on photos if the maximum is 0', () => {
  const { picker, state } = createPicker(0)
  picker.togglePhoto('a')
  // No " done", because submitting needs at least one filled slot.
  expect(state()).toBe('0')
})
