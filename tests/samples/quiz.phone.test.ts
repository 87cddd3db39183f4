import { expect, test } from 'vitest'

import quiz from '../../samples/quiz.json'
import type { PackagedWork } from '#work/records.ts'

import { playWork } from '../player/playWork.ts'
import { tap as tapOn } from '../touch.ts'

test('the quiz counts right answers, and begins again from nothing', async () => {
  const { document } = await playWork(quiz as unknown as PackagedWork)
  const findShown = (text: string) =>
    [...document.querySelectorAll('[role="radio"], [role="checkbox"], button')].find(
      (element) =>
        element.textContent === text && element.checkVisibility({ visibilityProperty: true }),
    )
  const tap = async (text: string) => {
    await expect.poll(() => findShown(text), { message: text }).toBeTruthy()
    await tapOn(findShown(text)!)
  }
  const screen = () => document.querySelector('.screen-view')!.textContent

  for (const text of ['出发', '土星', '木星', '下一题', '天王星', '下一题']) await tap(text)
  for (const text of ['水星', '金星', '火星', '选好了', '下一题']) await tap(text)
  for (const text of ['它反射太阳光', '看看得分']) await tap(text)
  await expect.poll(screen).toContain('★★★☆答对了 3 题')

  for (const text of ['再来一次', '出发', '木星']) await tap(text)
  await expect.poll(screen).toContain('答对了！')
})
