import { expect, test } from 'vitest'

import { startBlockEditor } from '#editor/startBlockEditor.ts'
import type { PackagedWork } from '#work/records.ts'

import breathing from '../../samples/breathing.json'
import wheel from '../../samples/wheel.json'
import { openWorkInEditor, packWithBlocks } from '../editor/openWorkInEditor.ts'

startBlockEditor(document.body)

test.each(Object.entries({ breathing, wheel }))(
  "the blocks of %s open in the editor, and make the work's program",
  async (_, sample) => {
    const work = sample as unknown as PackagedWork
    await openWorkInEditor(work)
    expect(packWithBlocks(work).blockCode).toBe(work.blockCode)
  },
)
