import { expect, test } from 'vitest'

import {
  playWidgetAnimation,
  resetWidgetAnimations,
} from '#player/widgets/shared/widgetAnimation.ts'

test('each play of a widget begins from rest, also one without a movement', () => {
  const widget = document.body.appendChild(document.createElement('div'))
  widget.id = 'RADIO_WIDGET_1'
  widget.innerHTML =
    '<button class="radio-widget-button">1</button><button class="radio-widget-button">2</button>'
  const moving = () => [...widget.children].map((option) => option.getAnimations().length)
  const play = (name: string, option: number) =>
    playWidgetAnimation(widget.id, 'RADIO_WIDGET', name, option)

  play('buttonPress', 0)
  play('buttonPress', 1)
  expect(moving()).toEqual([0, 1])
  play('', 1)
  expect(moving()).toEqual([0, 0])
  play('buttonPress', 1)
  resetWidgetAnimations(widget.id)
  expect(moving()).toEqual([0, 0])
  play('buttonPress', 7)
  playWidgetAnimation('RADIO_WIDGET_GONE', 'RADIO_WIDGET', 'buttonPress', 0)
  expect(moving()).toEqual([0, 0])
})
