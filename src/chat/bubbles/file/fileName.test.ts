/*
 * Checks that names are decoded where possible, kept raw where not, and replaced when missing.
 */
import { expect, test } from 'vitest'
import { fileName } from './FileCard'

test.each([
  ['https://a/b/Figures%202030.xlsx?sign=1', 'Figures 2030.xlsx'],
  ['https://a/100%.txt', '100%.txt'],
  ['https://a/b/', '未知文件'],
  ['', '未知文件'],
])('%s is called %s', (address, name) => expect(fileName(address)).toBe(name))
