/*
 * Covers lenient sizes, defaults for absent values, and the error for a wrong type.
 */
import { expect, test } from 'vitest'
import { CommonMediaModel } from './CommonMediaModel'

test('reads sizes of any type as text, and refuses other fields of a wrong type', () => {
  const media = CommonMediaModel.fromJson({ width: 1024, duration: null })
  expect(media).toMatchObject({ width: '1024', videoUrl: '', duration: 0 })
  // The nulls that `toJson` writes must read back as absent values.
  expect(CommonMediaModel.fromJson(media.toJson())).toEqual(media)
  expect(() => CommonMediaModel.fromJson({ title: 5 })).toThrow('title')
})
