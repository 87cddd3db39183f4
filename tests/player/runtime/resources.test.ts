/*
 * Checks how a reference from a work becomes the address of a picture or the record of an icon.
 * Both lookups search the same opened work but prefer different maps, so one name can lead to two
 * results.
 */
import { beforeAll, expect, test } from 'vitest'

import {
  hasIconResource,
  hasImageResource,
  resolveIconResource,
  resolveImageUrl,
} from '#player/runtime/resources.ts'
import type { IconFileRecord, ImageFileRecord } from '#work/records.ts'

import { openWork } from '../openWork.ts'

/**
 * The extension includes its dot and starts at the last one, so cat.png gives .png.
 */
const image = (id: string, cdnUrl: string, source = ''): ImageFileRecord => ({
  id,
  extension: id.slice(id.lastIndexOf('.')),
  cdnUrl,
  source,
})
const star: IconFileRecord = { id: 'ICON_1', name: 'star', cdnUrl: 'https://a/star' }
const heart: IconFileRecord = { id: 'ICON_2', name: 'heart', cdnUrl: 'https://a/heart' }

beforeAll(() => {
  const images = [
    image('cat.png', 'https://a/cat.png', 'blob:cat'),
    image('new.png', '', 'blob:new'),
    image('lost.png', ''),
    image('heart.svg', 'https://a/drawing'),
  ]
  // Opened once for the tests that follow, as they only read; the last test replaces it with a
  // work of its own.
  openWork([], {
    imageFileMap: Object.fromEntries(images.map((record) => [record.id, record])),
    iconFileMap: { ICON_1: star, ICON_2: heart },
  })
})

test.each([
  ['https://b/dog.png', 'https://b/dog.png'],
  ['cat.png', 'https://a/cat.png'],
  ['new.png', 'blob:new'],
  ['star.svg', 'https://a/star'],
  ['heart.svg', 'https://a/drawing'],
  ['', ''],
  ['lost.png', undefined],
  ['star', undefined],
  ['constructor', undefined],
  [7, undefined],
])('the picture %j is at %j', (reference, url) => {
  // A stored address goes before the local source, and a record with neither counts as missing.
  // The name constructor must not find what plain objects inherit.
  expect(resolveImageUrl(reference)).toBe(url)
  expect(hasImageResource(reference)).toBe(url !== undefined)
})

const svg = 'https://b/dog.svg'
test.each([
  ['ICON_1', star],
  ['star.svg', star],
  ['heart.svg', heart],
  [svg, { id: svg, name: svg, cdnUrl: svg }],
  ['cat.png', 'https://a/cat.png'],
  ['https://b/dog.png', 'https://b/dog.png'],
  ['lost.png', ''],
  ['', ''],
  [undefined, undefined],
])('the icon %j is %j', (reference, icon) => {
  // For heart.svg the icon wins here, while the picture lookup gives the drawing. An empty string
  // is returned for lost.png but counts as no icon.
  expect(resolveIconResource(reference)).toEqual(icon)
  expect(hasIconResource(reference)).toBe(Boolean(icon))
})

test('a drawing among the pictures serves as an icon', () => {
  openWork([], { imageFileMap: { 'logo.svg': image('logo.svg', '', 'blob:logo') } })
  const icon = { id: 'logo.svg', name: 'logo.svg', source: 'blob:logo', cdnUrl: 'blob:logo' }
  expect(resolveIconResource('logo.svg')).toEqual(icon)
})
