import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'

import { courseVideoLoader } from '#editor/tasks/courseVideo/courseVideoLoader.tsx'
import { KUXButton } from '#editor/tasks/courseVideo/KUXButton.tsx'
import type { VideoWindowProps } from '#editor/tasks/courseVideo/RumpleVideoPlayer.tsx'

import { wavFile } from '../../../samples/wavFile.ts'
import { show } from '../../kit/show.ts'
import { sendMouse } from '../../mouse.ts'
import { tap } from '../../touch.ts'

/** Shows nothing for 100 s: a short video would end before a busy page looks. */
const videoSrc = URL.createObjectURL(
  new Blob([wavFile(new Float32Array(800_000), 8000)], { type: 'audio/wav' }),
)
const find = (name: string) =>
  document.querySelector<HTMLElement>(`.KUX-rumple-video-player-${name}`)!
const boundsOf = (element: Element) => {
  const { x, y, width, height } = element.getBoundingClientRect()
  return [x, y, width, height].map((number) => Math.round(number * 100) / 100)
}
const readMask = () => find('video_wrap').querySelector('.course-video-mask')?.textContent

async function load(props: VideoWindowProps = {}): Promise<HTMLVideoElement> {
  courseVideoLoader.load({ videoSrc, ...props })
  await expect.poll(() => courseVideoLoader.getPlayer()?.isConnected).toBe(true)
  const player = courseVideoLoader.getPlayer()!
  await expect.poll(() => player.readyState).toBeGreaterThan(1)
  return player
}

async function drag(element: Element, x: number, y: number): Promise<void> {
  const bounds = element.getBoundingClientRect()
  const [startX, startY] = [bounds.x + bounds.width / 2, bounds.y + bounds.height / 2]
  await sendMouse('mousePressed', startX, startY)
  await sendMouse('mouseMoved', startX + x / 2, startY + y / 2)
  await sendMouse('mouseMoved', startX + x, startY + y)
  await sendMouse('mouseReleased', startX + x, startY + y)
}

beforeEach(() => page.viewport(1200, 700))
afterEach(() => courseVideoLoader.close())

test('the window begins at the right edge, is dragged within the page, and keeps its shape', async () => {
  await load()
  const box = find('draggable')
  expect(boundsOf(box)).toEqual([624, 52, 576, 364])
  await drag(find('video_header'), -90, 500)
  expect(boundsOf(box)).toEqual([534, 336, 576, 364])
  await drag(box.querySelector('.left')!, -160, 0)
  expect(boundsOf(box)).toEqual([534, 336, 576, 364])
  await drag(box.querySelector('.top')!, 0, -90)
  expect(boundsOf(box)).toEqual([374, 246, 736, 454])
  await drag(box.querySelector('.bottomRight')!, -400, -400)
  expect(boundsOf(box)).toEqual([374, 246, 487.11, 314])
})

test('who leaves early is asked, and the second press leaves', async () => {
  const [onClose, reportMaxWatchTimeRepo, onConfirmCancel] = [
    vi.fn<(player: Element) => void>(),
    vi.fn<(seconds: number) => void>(),
    vi.fn<() => void>(),
  ]
  const ask = { useConfirmMask: true, confirmPercent: 0.9 }
  const player = await load({ ...ask, onClose, reportMaxWatchTimeRepo, onConfirmCancel })
  const seek = async (time: number) => {
    player.currentTime = time
    await new Promise((resolve) => player.addEventListener('timeupdate', resolve, { once: true }))
  }
  await seek(50)
  await userEvent.click(find('close_btn'))
  expect(readMask()).toContain('还剩下50%就完成了')
  await userEvent.click(page.getByText('继续学习'))
  expect([onConfirmCancel.mock.calls.length, player.paused]).toEqual([1, false])
  player.pause()
  await seek(50)
  await userEvent.click(find('close_btn'))
  expect(onClose).not.toHaveBeenCalled()
  await userEvent.click(find('close_btn'))
  expect(onClose.mock.calls).toEqual([[player]])
  expect(reportMaxWatchTimeRepo.mock.calls[0]![0]).toBeGreaterThanOrEqual(50)

  await userEvent.click(page.getByText('继续学习'))
  player.pause()
  await seek(95)
  await userEvent.click(find('close_btn'))
  expect(onClose).toHaveBeenCalledTimes(2)
})

test('a finger starts the video by its play mark', async () => {
  const player = await load()
  await tap(player)
  await expect.poll(() => player.paused).toBe(false)
})

test('the end is praised, unless nobody sees it', async () => {
  const player = await load({ autoPlay: true })
  const end = async () => {
    player.currentTime = 99.9
    await player.play()
    await expect.poll(() => player.ended).toBe(true)
  }
  await end()
  await expect.poll(readMask).toContain('恭喜你看完了本节课程')
  await userEvent.click(page.getByText('再看一遍'))
  await expect.poll(readMask).toBe('')
  courseVideoLoader.hide()
  expect([player.paused, find('draggable').offsetParent]).toEqual([true, null])
  await end()
  courseVideoLoader.show()
  await expect.poll(readMask).toBe('')
})

test('the window shrinks into its place, hidden or not, and another one can come', async () => {
  await load()
  const box = find('draggable')
  const closing = courseVideoLoader.close({ closeAnimationPos: { x: 150, y: 30 } })
  // On a busy machine the window goes before they are over.
  for (const move of box.getAnimations()) move.finish()
  expect(boundsOf(box)).toEqual([150, 30, 0, 0])
  await closing
  expect(courseVideoLoader.isLoaded()).toBe(false)
  expect(document.querySelector('[id^=KUX-rumple]')).toBeNull()

  await load()
  courseVideoLoader.hide()
  await courseVideoLoader.close()
  expect(courseVideoLoader.isLoaded()).toBe(false)
})

test('a window that is closed before its code has come never shows', async () => {
  courseVideoLoader.load({ title: '一' })
  await courseVideoLoader.close()
  await load({ title: '二' })
  expect(find('video_header').textContent).toBe('二')
  courseVideoLoader.load({ title: '三' })
  expect(document.querySelectorAll('#KUX-rumple-video-player-container')).toHaveLength(1)
})

test('a button off duty hears nothing', async () => {
  const onClick = vi.fn<() => void>()
  const place = show([
    <KUXButton key="1" disable onClick={onClick}>
      保存
    </KUXButton>,
    <KUXButton key="2" onClick={onClick} tooltip="存到云端">
      另存为
    </KUXButton>,
  ])
  const buttons = [...place.querySelectorAll('button')]
  expect(buttons.map(({ textContent }) => textContent)).toEqual(['保 存', '另存为'])
  for (const button of buttons) await userEvent.click(button, { force: true })
  expect(onClick).toHaveBeenCalledTimes(1)
  expect(place.querySelector('.KUX-button-btn-tooltip')).toBeVisible()
})
