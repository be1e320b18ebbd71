/*
 * Checks the names taken from URLs with a query, a bare percent sign, a trailing slash or no
 * content.
 */
import { beforeAll, expect, test } from 'vitest'
import { S } from '../../../l10n/S'
import { fileNameFromUrl } from './FileCard'

// The fallback "File" is a localized text, so the English texts must be loaded first.
beforeAll(() => S.load('en'))

test.each([
  ['https://a/b/Figures%202030.xlsx?sign=1', 'Figures 2030.xlsx'],
  ['https://a/100%.txt', '100%.txt'],
  ['https://a/b/', 'File'],
  ['', 'File'],
])('the file name of "%s" is "%s"', (url, name) => expect(fileNameFromUrl(url)).toBe(name))
