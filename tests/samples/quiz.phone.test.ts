import { expect, test } from 'vitest'

import type { PackagedWork } from '#work/records.ts'

import quiz from '../../samples/quiz.json'
import { playWork } from '../player/playWork.ts'
import { startServices } from '../services.ts'
import { tap as tapOn } from '../touch.ts'

const services = await startServices()

async function openQuiz(prepare?: { inShell: boolean }) {
  const { document, window } = await playWork(quiz as unknown as PackagedWork, {
    ...prepare,
    services,
  })
  const findShown = (text: string) =>
    [...document.querySelectorAll('[role="radio"], [role="checkbox"], button')].find(
      (element) =>
        element.textContent === text && element.checkVisibility({ visibilityProperty: true }),
    )
  return {
    heard: listenTo(window as Window & typeof globalThis),
    screen: () => document.querySelector('.screen-view')!.textContent,
    reader: () => document.getElementById('NEW_BUTTON_WIDGET_biggest_read')!,
    tap: async (...texts: string[]) => {
      for (const text of texts) {
        await expect.poll(() => findShown(text), { message: text }).toBeTruthy()
        await tapOn(findShown(text)!)
      }
    },
  }
}

/** What the page plays from now on, by its length. */
function listenTo({ AudioBufferSourceNode }: typeof globalThis): string[] {
  const heard: string[] = []
  const names = new Map([
    [0.7, 'right'],
    [0.49, 'wrong'],
    [0.35, 'star'],
    [1.3, 'fanfare'],
  ])
  const { prototype } = AudioBufferSourceNode
  const original = Object.getOwnPropertyDescriptor(prototype, 'start')!
    .value as typeof prototype.start
  prototype.start = function (...args) {
    const seconds = Number(this.buffer!.duration.toFixed(2))
    // The library begins with silence.
    if (seconds > 0) heard.push(names.get(seconds) ?? 'speech')
    return original.apply(this, args)
  }
  return heard
}

test('the quiz sounds and counts right answers, and begins again from nothing', async () => {
  const { tap, screen, heard } = await openQuiz()
  const hear = (sound: string) => expect.poll(() => heard.at(-1)).toBe(sound)
  await tap('出发', '土星')
  await hear('wrong')
  await tap('木星', '下一题', '天王星')
  await hear('right')
  await tap('下一题', '水星', '金星', '火星', '选好了', '下一题', '它反射太阳光', '看看得分')
  await hear('fanfare')
  expect(heard.at(-2)).toBe('star')
  expect(screen()).toContain('★★★☆答对了 3 题')

  await tap('再来一次', '出发', '木星')
  await expect.poll(screen).toContain('答对了！')
})

test.each([{ inShell: false }, { inShell: true }])(
  'a question is read aloud until it is answered, %j',
  async (prepare) => {
    const { tap, heard, reader } = await openQuiz(prepare)
    await tap('出发')
    await tapOn(reader())
    await expect.poll(() => heard).toEqual(['speech'])
    const request = (await services.requests()).findLast(({ path }) => path.includes('text2audio'))
    expect(request!.body).toContain('太阳系里最大的行星是哪颗？地球，土星')
    expect(reader().style.filter).not.toBe('')
    await tap('木星')
    await expect.poll(() => heard).toEqual(['speech', 'right'])
    // Ready to read it again.
    await expect.poll(() => reader().style.filter).toBe('')
  },
)
