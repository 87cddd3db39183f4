import { expect, test } from 'vitest'

import type { PackagedWork } from '#work/records.ts'

import cat from '../../samples/cat.json'
import { playWork } from '../player/playWork.ts'
import { tap } from '../touch.ts'

test('the cat eats, writes its diary and becomes a friend', async () => {
  const { document } = await playWork(cat as unknown as PackagedWork)
  const tapOn = (id: string) => tap(document.getElementById(id)!)
  const screen = () => document.getElementById('rootPlayer')!.innerText

  await tapOn('BUTTON_WIDGET_feed')
  await expect.poll(screen).toContain('啊呜')

  await tapOn('BUTTON_WIDGET_diary')
  await expect.poll(screen).toContain('吃了 1 条小鱼')
  await tapOn('NEW_BUTTON_WIDGET_close')

  await expect.poll(screen).toContain('喵？')
  await tapOn('NEW_BUTTON_WIDGET_idle')
  for (let stroke = 2; stroke <= 9; stroke++) await tapOn('BUTTON_WIDGET_stroke')
  await expect.poll(screen).toContain('亲密度 10')
  await expect.poll(screen).toContain('你们是好朋友了')
})
