/*
 * Compares results byte for byte, so a cut at the wrong place shows.
 */
import { expect, test } from 'vitest'
import { removeLocation } from './removeLocation'

const bytes = (text: string) => Array.from(text, (letter) => letter.charCodeAt(0))
/**
 * The length counts its own two bytes but not the marker. Its high byte is 0, so `text` may have
 * at most 253 characters.
 */
const segment = (marker: number, text: string) => [0xff, marker, 0, text.length + 2, ...bytes(text)]

const xmpWithLocation = segment(0xe1, 'http://ns.adobe.com/xap/1.0/\0<a exif:GPSLatitude="48,8N"/>')
const exif = segment(0xe1, 'Exif\0\0II*\0')
const otherXmp = segment(0xe1, 'http://ns.adobe.com/xap/1.0/\0<a hdrgm:Version="1.0"/>')
/**
 * Contains `GPS` too, but isn't an APP1 segment, so it must stay.
 */
const colorProfile = segment(0xe2, 'ICC_PROFILE\0GPS')
/**
 * The EXIF bytes behind the scan marker must stay, because the list of segments ends at that
 * marker.
 */
const pixels = [...segment(0xc0, 'frame'), ...segment(0xda, 'scan'), ...exif]
const start = [0xff, 0xd8]

test.each([
  [
    'EXIF data and XMP data with a location',
    [...start, ...xmpWithLocation, ...colorProfile, 0xff, ...exif, ...otherXmp, ...pixels],
    [...start, ...colorProfile, 0xff, ...otherXmp, ...pixels],
  ],
  ['nothing from a JPEG without them', [...start, ...otherXmp, ...pixels], undefined],
  ['nothing from other files', [0x89, ...exif], undefined],
])('removes %s', async (_, photo, expected = photo) => {
  const result = await removeLocation(new Blob([new Uint8Array(photo)], { type: 'image/jpeg' }))
  expect(Array.from(new Uint8Array(await result.arrayBuffer()))).toEqual(expected)
  expect(result.type).toBe('image/jpeg')
})
