/*
 * Times four tasks on one large work: opening it, going to another screen, making its program and
 * drawing a cover. They share one editor, which `open` starts once, outside the timings. Opening
 * and switching are set against the same hand drawing, whose picture was taken when the editor
 * opened. The bare side of `programs` reads the text that its other side left behind, so that one
 * has to run first.
 */
import { parse } from 'acorn'

import { generateAllWorkspaceCodes } from '#editor/blocklang/workspaces/compile.ts'
import { showScreen, updateCurrentWorkspaceData } from '#editor/blocklang/workspaces/shownScreen.ts'
import { startBlockEditor } from '#editor/startBlockEditor.ts'
import { minifyProgram } from '#editor/tasks/package/minifyProgram.ts'
import { snapshotElement } from '#editor/tasks/uploads/screenSnapshot.ts'

import { openWorkInEditor } from '../../tests/editor/openWorkInEditor.ts'
import { timed, type Comparison } from '../comparison.ts'
import { largeWork } from '../largeWork.ts'
import { describe, draw, type Drawn } from '../pictures.ts'

const { screenList } = largeWork
const BLOCKS = '1,065 blocks on 5 screens'

interface Opened {
  page: HTMLElement
  /** A second drawing of the blocks, and what stands in it. */
  bare: Element
  picture: Drawn[]
}

let opened: Promise<Opened> | undefined

async function openEditor(): Promise<Opened> {
  const page = document.createElement('div')
  page.style.cssText = 'position: absolute; inset: 0'
  document.body.append(page)
  const workspace = startBlockEditor(page)
  await openWorkInEditor(largeWork)
  const canvas = workspace.get_canvas()!
  const picture = Array.from(canvas.children, describe)
  const bare = canvas.cloneNode() as Element
  // A sibling of the real canvas, and empty until `drawByHand` fills it.
  canvas.after(bare)
  return { page, bare, picture }
}

/**
 * Keeps the promise, so calls that come during the start don't start a second editor.
 */
const open = () => (opened ??= openEditor())

let shown = 0

export const opening: Comparison = {
  what: `opening the blocks of a work, ${BLOCKS}`,
  against: 'the picture of its first screen drawn by hand in SVG',
  wanted: 6,
  async ours() {
    const { page } = await open()
    return timed(async () => {
      // The work is already open here, so this times opening it again in a running editor.
      await openWorkInEditor(largeWork)
      page.getBoundingClientRect()
    })
  },
  bare: drawByHand,
}

export const switching: Comparison = {
  what: `going to another screen, in a work of ${BLOCKS}`,
  against: 'the same picture drawn by hand in SVG',
  wanted: 3,
  async ours() {
    const { page } = await open()
    // Goes round: with 5 screens the runs show 1, 2, 3, 4, 0 and so on, each another one than the
    // run before.
    shown = (shown + 1) % screenList.length
    // Makes the blocks out of view, which users don't wait for.
    updateCurrentWorkspaceData()
    return timed(() => {
      showScreen(screenList[shown]!.id)
      page.getBoundingClientRect()
    })
  },
  bare: drawByHand,
}

async function drawByHand(): Promise<number> {
  const { page, bare, picture } = await open()
  const time = await timed(() => {
    bare.append(...picture.map(draw))
    page.getBoundingClientRect()
  })
  // Empties the second drawing after the clock has stopped, so that it doesn't weigh on the other
  // measurements or on the next drawing.
  bare.textContent = ''
  return time
}

/**
 * Stays empty until `programs.ours` has run; parsing it before that would time nothing.
 */
let program = ''

export const programs: Comparison = {
  what: `writing, checking and shortening the program of ${BLOCKS}`,
  against: 'reading that program once, as any check has to',
  wanted: 20,
  async ours() {
    await open()
    return timed(async () => {
      program = generateAllWorkspaceCodes(screenList, true)
      await minifyProgram(program)
    })
  },
  // `void` drops the syntax tree, since `timed` takes work that gives a promise or nothing.
  bare: () => timed(() => void parse(program, { ecmaVersion: 'latest' })),
}

export const covers: Comparison = {
  what: `drawing the cover of a work beside ${BLOCKS}`,
  against: 'the same on a page without blocks',
  wanted: 1.5,
  ours: () => timeCover(true),
  bare: () => timeCover(false),
}

async function timeCover(hasBlocks: boolean): Promise<number> {
  const { page } = await open()
  // Takes the whole editor out of the document but keeps the element, which goes back below
  // because the other comparisons use the same page.
  if (!hasBlocks) page.remove()
  const screen = document.createElement('div')
  screen.style.cssText = 'position: absolute; width: 360px; height: 640px; background: #fff'
  screen.textContent = '按一个按钮'
  document.body.append(screen)
  const time = await timed(() => snapshotElement(screen, 1))
  screen.remove()
  if (!hasBlocks) document.body.append(page)
  return time
}
