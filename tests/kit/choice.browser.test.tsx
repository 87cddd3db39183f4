/*
 * Renders the kit's select, dropdown, menu and tree select in a real browser and works them by
 * mouse and keyboard. Each test finds the parts by their class names and judges open or closed by
 * what the layout shows, such as a list's height or whether an item is visible. Real layout and
 * real events are needed, since the tests depend on focus, hovering, and clicks that bubble up to
 * the document.
 */
import { useState } from 'react'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'

import { ToviDropdown } from '#kit/choice/ToviDropdown.tsx'
import { ToviMenu, ToviMenuItem } from '#kit/choice/ToviMenu.tsx'
import { ToviOption, ToviSelect } from '#kit/choice/ToviSelect.tsx'
import { ToviTreeNode, ToviTreeSelect } from '#kit/choice/ToviTreeSelect.tsx'

import { show, showChanging } from './show.ts'

/**
 * The first option has a label of its own; the second has none, so its value 'dog' is shown
 * instead.
 */
const options = [
  <ToviOption key="cat" value="cat">
    猫
  </ToviOption>,
  <ToviOption key="dog" value="dog" />,
]

test('a select shows its option, and closes with a choice or a click elsewhere', async () => {
  const onChange = vi.fn<(value: string) => void>()
  const place = show(
    <ToviSelect defaultValue="cat" onChange={onChange}>
      {options}
    </ToviSelect>,
  )
  const selector = place.querySelector('.tovi-select-selector')!
  const list = place.querySelector('.tovi-select-options')!
  expect(selector.textContent).toBe('猫')

  await userEvent.click(selector)
  await userEvent.click(place.querySelectorAll('.tovi-option')[1]!)
  expect(onChange.mock.calls).toEqual([['dog']])
  expect(selector.textContent).toBe('dog')
  // The list stays in the document when closed, so its height of 0 is the sign that it is shut.
  expect(list.clientHeight).toBe(0)

  await userEvent.click(selector)
  expect(list.clientHeight).toBeGreaterThan(0)
  // A point at the top of the page, to the right of the select, so that the click counts as one
  // elsewhere.
  await userEvent.click(document.body, { position: { x: 300, y: 0 } })
  expect(list.clientHeight).toBe(0)
})

test('a select follows its value, and keeps its label when no option has it', () => {
  const { place, redraw } = showChanging(<ToviSelect value="cat">{options}</ToviSelect>)
  redraw(<ToviSelect value="dog">{options}</ToviSelect>)
  expect(place.querySelector('.tovi-select-label')!.textContent).toBe('dog')
  // No option has 'bird', so the label of the last match stays instead of going blank.
  redraw(<ToviSelect value="bird">{options}</ToviSelect>)
  expect(place.querySelector('.tovi-select-label')!.textContent).toBe('dog')
})

test('a select that is opened from elsewhere stays open', async () => {
  // The button is outside the select, so the click that opens it is also a click elsewhere. The
  // select must not take that same click as a reason to close.
  function OpenedFromElsewhere() {
    const [isOpen, setOpen] = useState(false)
    return (
      <>
        <button onClick={() => setOpen(true)}>open</button>
        <ToviSelect open={isOpen}>{options}</ToviSelect>
      </>
    )
  }
  const place = show(<OpenedFromElsewhere />)
  await userEvent.click(place.querySelector('button')!)
  expect(place.querySelector('.tovi-select-options')!.clientHeight).toBeGreaterThan(0)
})

test('what opens at the edges of the page can be seen', async () => {
  await page.viewport(1000, 600)
  // The row sits at the right edge, halfway down. Sixty options can't all fit below, the
  // dropdown's content is wider than its trigger, and the tree's group needs room at its side, so
  // each has to adjust its place or scroll.
  const place = show(
    <div style={{ position: 'absolute', right: 0, top: '50vh', display: 'flex' }}>
      <ToviSelect defaultValue={60} style={{ width: 80 }}>
        {Array.from({ length: 60 }, (_, index) => (
          <ToviOption key={index} value={index + 1} />
        ))}
      </ToviSelect>
      <ToviDropdown overlay={<div style={{ width: 200 }}>menu</div>}>open</ToviDropdown>
      <ToviTreeSelect style={{ width: 80 }}>
        <ToviTreeNode title="animals">
          <ToviTreeNode title="Cat" value="cat" />
        </ToviTreeNode>
      </ToviTreeSelect>
    </div>,
  )
  // Compares the whole box with the window, so an element that is cut off at any side doesn't
  // count.
  const isInSight = (element: Element) => {
    const { left, top, right, bottom } = element.getBoundingClientRect()
    return left >= 0 && top >= 0 && right <= innerWidth && bottom <= innerHeight
  }
  await userEvent.click(place.querySelector('.tovi-select-selector')!)
  // The selected option is the last of the 60, so it can be in sight only if the list scrolled to
  // it on opening.
  expect(isInSight(place.querySelector('.tovi-option.selected')!)).toBe(true)
  await userEvent.click(place.querySelector('.tovi-dropdown-selector')!)
  expect(isInSight(place.querySelector('.tovi-dropdown-overlay')!)).toBe(true)
  await userEvent.click(place.querySelector('.tovi-tree-selector')!)
  await userEvent.hover(place.querySelector('.tovi-tree-group-header')!)
  expect(isInSight(place.querySelector('.tovi-tree-group-main')!)).toBe(true)
})

test('a dropdown stays open for its own trigger, unless the caller hides it', async () => {
  const onChoose = vi.fn<(value: number) => void>()
  // Read anew at each click by the handler below, which lets one rendered dropdown be tried with
  // both answers.
  let mayClose = false
  const place = show(
    <ToviDropdown
      onClick={(isVisible, showContent) => isVisible && mayClose && showContent(false)}
      overlay={
        <ToviMenu onClick={onChoose}>
          <ToviMenuItem value={0}>first</ToviMenuItem>
        </ToviMenu>
      }
    >
      trigger
    </ToviDropdown>,
  )
  const trigger = place.querySelector('.tovi-dropdown-selector')!
  const isOpen = () => trigger.classList.contains('tovi-dropdown-active')
  await userEvent.click(trigger)
  // The second click finds the content open while mayClose is false, so nothing closes it.
  await userEvent.click(trigger)
  expect(isOpen()).toBe(true)
  mayClose = true
  await userEvent.click(trigger)
  expect(isOpen()).toBe(false)

  // Now only the choice of an item can close the menu. Its value is 0, which shows that a falsy
  // value is reported like any other.
  mayClose = false
  await userEvent.click(trigger)
  await userEvent.click(place.querySelector('.tovi-menu-item')!)
  expect(onChoose.mock.calls).toEqual([[0]])
  expect(isOpen()).toBe(false)
})

test.each([
  ['select', () => <ToviSelect defaultValue="cat">{options}</ToviSelect>],
  ['dropdown', () => <ToviDropdown overlay={<button>item</button>}>trigger</ToviDropdown>],
])('keys open a %s, choose in it, and go on from there', async (_, draw) => {
  const place = show(draw())
  // The first button is the trigger and the second the first thing to choose; the select's other
  // option is ignored.
  const [trigger, item] = place.querySelectorAll('button')
  trigger!.focus()
  for (const key of ['{Escape}', '{Enter}']) {
    // Enter opens the content and Tab moves into it. The second round starts without a new focus
    // call, so it works only if the first gave the focus back to the trigger.
    await userEvent.keyboard('{Enter}{Tab}')
    expect(document.activeElement).toBe(item)
    await userEvent.keyboard(key)
    // By default checkVisibility ignores the visibility property, so it has to be asked to count
    // an item hidden that way.
    expect(item!.checkVisibility({ visibilityProperty: true })).toBe(false)
    expect(document.activeElement).toBe(trigger)
  }
})

test('a tree opens groups under the pointer, and chooses what is not disabled', async () => {
  const onSelect = vi.fn<(value: string) => void>()
  // No node has the value 'stone', so the selector shows the value itself.
  const place = show(
    <ToviTreeSelect defaultValue="stone" onSelect={onSelect}>
      <ToviTreeNode title="animals">
        <ToviTreeNode title="Cat" value="cat" />
      </ToviTreeNode>
      <ToviTreeNode title="plants" disabled>
        <ToviTreeNode title="Rose" value="rose" />
      </ToviTreeNode>
      <ToviTreeNode title="Cloud" value="cloud" disabled />
    </ToviTreeSelect>,
  )
  const selector = place.querySelector('.tovi-tree-selector')!
  const [animals, plants] = place.querySelectorAll('.tovi-tree-group-header')
  const [cat, rose, cloud] = place.querySelectorAll('.tovi-tree-node-item')
  expect(selector.textContent).toBe('stone')

  await userEvent.click(selector)
  // A disabled group doesn't open under the pointer, so its child can't be reached at all.
  await userEvent.hover(plants!)
  expect(rose!.checkVisibility()).toBe(false)
  await userEvent.click(cloud!)
  expect(onSelect).not.toHaveBeenCalled()
  // The group has to be open before the click, since the cat isn't visible until then.
  await userEvent.hover(animals!)
  await userEvent.click(cat!)
  expect(onSelect.mock.calls).toEqual([['cat']])
  expect(selector.textContent).toBe('cat')
  expect(cat!.checkVisibility()).toBe(false)

  // After a choice the tree opens again as before, and a click elsewhere closes it without
  // choosing.
  await userEvent.click(selector)
  expect(animals!.checkVisibility()).toBe(true)
  await userEvent.click(document.body, { position: { x: 300, y: 0 } })
  expect(animals!.checkVisibility()).toBe(false)
})
