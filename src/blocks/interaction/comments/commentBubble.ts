import { create_dom, create_svg_element } from '#blocks/core/util/dom.ts'
import { show_last_line } from '#blocks/core/workspace/showInView.ts'

import { FILTER } from '../../blocks/svgFilters.ts'
import { no_event } from '../input/inputEvents.ts'
import { draw_comment_icon } from './commentIcon.ts'
import type { WorkspaceComment } from './workspaceComment.ts'

const HEADER_ICON_SIZE = 14

/** The open comment: a note with a coloured edge. */
export function build_bubble(comment: WorkspaceComment): void {
  const { bubble_width_: width, bubble_height_: height } = comment
  const filter = `url(#${FILTER.BOXSHADOW})`
  const shadow = create_svg_element('rect', { width, height, rx: 4, fill: '#fff', filter })
  const size = { class: 'tamberCommentBubble', width, height }
  const bubble = create_svg_element('foreignObject', size)
  comment.bubble_shadow_ = shadow
  comment.bubble_ = bubble
  comment.empty_border = create_dom('div', 'blockCommentEmptyBorder')
  comment.textarea_ = make_textarea(comment)
  paint_edge(bubble, String(comment.get_colour()))

  const main = [make_header(comment), comment.textarea_]
  const top = create_dom('div', 'tamberCommentTopContainer')
  const bottom = create_dom('div', 'tamberCommentBottomContainer')
  top.append(create_dom('div', 'tamberCommentMainContainer', main))
  bubble.append(comment.empty_border, top, bottom)
  if (comment.workspace?.options.readOnly) return
  const handles = comment.create_resize_controllers()
  if (!handles) return
  top.append(handles.ew_resize)
  bottom.append(handles.ns_resize, handles.nwse_resize)
}

export function paint_edge(bubble: SVGElement | undefined, colour: string): void {
  if (bubble) bubble.style.background = `linear-gradient(to bottom, ${colour} 4px, #fff 4px)`
}

function make_header(comment: WorkspaceComment): HTMLElement {
  const icon = create_svg_element('svg', {
    class: 'tamberCommentBubbleIcon',
    width: HEADER_ICON_SIZE,
    height: HEADER_ICON_SIZE,
  })
  comment.sub_icon = icon
  draw_comment_icon(icon, HEADER_ICON_SIZE, String(comment.get_colour()))
  const close = create_svg_element('svg', {
    class: 'tamberCommentBubbleClose',
    width: 12,
    height: 12,
  })
  create_svg_element('path', { d: 'M2 8 L6 4 L10 8' }, close)
  // No gesture follows that would free the finger for the next press, so none is claimed.
  comment.events.bind_event_with_checks(
    close,
    'mousedown',
    undefined,
    (event) => {
      no_event(event)
      comment.utils.hide_chaff(true)
      comment.set_expanded(false)
    },
    true,
  )
  return create_dom('div', 'tamberCommentBubbleLabel', [
    create_dom('div', {}, icon),
    create_dom('div', {}, comment.Msg.COMMENT),
    close,
  ])
}

function make_textarea(comment: WorkspaceComment): HTMLTextAreaElement {
  const { Msg, events } = comment
  const textarea = create_dom('textarea', {
    class: 'tamberCommentTextarea',
    placeholder: (comment.get_parent_block() ? Msg.WHATS_THIS : Msg.SAY_SOMETHING) ?? '',
  })
  textarea.readOnly = comment.workspace?.options.readOnly ?? false
  events.bind_event_with_checks<MouseEvent>(
    textarea,
    'mousedown',
    undefined,
    (event) => comment.textarea_mouse_down(event),
    true,
    true,
  )
  textarea.addEventListener('focus', () => {
    comment.is_textarea_focused = true
  })
  textarea.addEventListener('blur', () => {
    comment.keep_typed_text()
    comment.is_textarea_focused = false
  })
  textarea.addEventListener('input', () => {
    const { height, workspace } = comment
    comment.text_layout()
    if (!workspace) return
    if (comment.height !== height) workspace.resize_contents()
    show_last_line(workspace, textarea)
  })
  // The wheel scrolls the text of a note that somebody has made lower than its text.
  textarea.addEventListener('wheel', (event) => {
    const isLong = textarea.scrollHeight > textarea.clientHeight
    if (comment.is_textarea_focused && isLong && !event.ctrlKey) event.stopPropagation()
  })
  // The press has opened the comment's own menu, unless one writes.
  textarea.addEventListener('contextmenu', (event) => {
    if (!comment.is_textarea_focused) event.preventDefault()
  })
  return textarea
}
