import { Children, createRef, PureComponent, type MouseEvent as Press, type ReactNode } from 'react'
import { flushSync } from 'react-dom'

import { classNames } from '../classNames.ts'

import './dragList.css'
import { DragContext, INDEX_ATTRIBUTE } from './ToviDraggable.tsx'

export interface DragResult {
  /** -1 when the press began outside any item. */
  sourceIndex: number
  /** Where the item will be once it has been taken out and put back. */
  destinationIndex: number
}

interface Props {
  /** The ToviDraggable items, in order. */
  children?: ReactNode
  className?: string
  onDragStart?: () => void
  /** The record is emptied right after the call. */
  onDragEnd?: (result: DragResult) => void
}

interface State {
  isDragging: boolean
  draggedItemIndex: number
}

const MOVE_INTERVAL_MS = 60
const SCROLL_STEP = 10

/** A list whose items are dragged into another order. The caller moves them. */
export class ToviDragContext extends PureComponent<Props, State> {
  /** A shorter press is a click. */
  static readonly DELAY = 200

  override state: State = { isDragging: false, draggedItemIndex: -1 }

  readonly _dragResult: DragResult = { sourceIndex: -1, destinationIndex: -1 }
  _mousedownTimeId: number | undefined
  _mousemoveTimeId: number | undefined
  readonly separationLineRef = createRef<HTMLDivElement>()
  readonly dragContentRef = createRef<HTMLDivElement>()
  readonly dragWrapperRef = createRef<HTMLDivElement>()

  handleMouseDown = ({ button, target, clientY }: Press): void => {
    if (button !== 0 || Children.toArray(this.props.children).length < 2) return
    const item = findItem(target)
    const line = this.separationLineRef.current
    clearTimeout(this._mousedownTimeId)
    this._mousedownTimeId = window.setTimeout(() => {
      if (item && line) {
        placeLine(line, item, clientY)
        const index = indexOf(item)
        Object.assign(this._dragResult, { sourceIndex: index, destinationIndex: index })
        this._setMouseCursor('grab')
        this.setState({ draggedItemIndex: index })
        this.props.onDragStart?.()
      }
      document.addEventListener('mousemove', this.handleMouseMove)
    }, ToviDragContext.DELAY)
    document.addEventListener('mouseup', this.handleMouseUp)
  }

  handleMouseUp = (): void => {
    clearTimeout(this._mousedownTimeId)
    if (this.state.isDragging) this.props.onDragEnd?.(this._dragResult)
    this._initializeState()
    this._stopListening()
  }

  _initializeState(): void {
    Object.assign(this._dragResult, { sourceIndex: -1, destinationIndex: -1 })
    this.setState({ isDragging: false, draggedItemIndex: -1 })
    this._setMouseCursor('initial')
  }

  handleMouseMove = ({ target, clientY }: MouseEvent): void => {
    this._setScrollOffset()
    if (this._mousemoveTimeId !== undefined) return
    this._mousemoveTimeId = window.setTimeout(() => {
      this._mousemoveTimeId = undefined
    }, MOVE_INTERVAL_MS)
    // At once: a release right after this move reads it.
    flushSync(() => this.setState({ isDragging: true }))

    const item = findItem(target)
    const line = this.separationLineRef.current
    if (!item || !line) return
    const { sourceIndex } = this._dragResult
    // The gap before the item of the same number
    const slot = indexOf(item) + placeLine(line, item, clientY)
    const isOwnGap = slot === sourceIndex || slot === sourceIndex + 1
    this._dragResult.destinationIndex = isOwnGap
      ? sourceIndex
      : slot > sourceIndex
        ? slot - 1
        : slot
  }

  /** Follows the line when it nears an edge of what is in sight. */
  _setScrollOffset(): void {
    const frame = this.dragWrapperRef.current
    const list = this.dragContentRef.current
    const lineTop = this.separationLineRef.current?.offsetTop
    if (!frame || !list || !lineTop) return
    const rowHeight = list.offsetHeight / Children.toArray(this.props.children).length
    if (lineTop > frame.scrollTop + frame.clientHeight - rowHeight) frame.scrollTop += SCROLL_STEP
    else if (lineTop < frame.scrollTop + rowHeight) frame.scrollTop -= SCROLL_STEP
  }

  _setMouseCursor(cursor: string): void {
    document.body.style.cursor = cursor
  }

  _stopListening(): void {
    document.removeEventListener('mouseup', this.handleMouseUp)
    document.removeEventListener('mousemove', this.handleMouseMove)
  }

  override componentWillUnmount(): void {
    clearTimeout(this._mousedownTimeId)
    clearTimeout(this._mousemoveTimeId)
    this._stopListening()
    if (this.state.draggedItemIndex >= 0) this._setMouseCursor('initial')
  }

  override render(): ReactNode {
    const { className, children } = this.props
    const { isDragging, draggedItemIndex } = this.state
    return (
      <div ref={this.dragWrapperRef} className={classNames('tovi-drag-context', className)}>
        <div
          ref={this.dragContentRef}
          onMouseDown={this.handleMouseDown}
          // The browser's own dragging of pictures and links would swallow the moves.
          onDragStart={(event) => event.preventDefault()}
        >
          <DragContext.Provider value={{ draggedItemIndex }}>{children}</DragContext.Provider>
        </div>
        <div
          ref={this.separationLineRef}
          className="tovi-drag-context-line"
          style={{ visibility: isDragging ? 'visible' : 'hidden' }}
        />
      </div>
    )
  }
}

const findItem = (target: EventTarget | null): HTMLElement | null =>
  target instanceof Element ? target.closest<HTMLElement>(`[${INDEX_ATTRIBUTE}]`) : null

const indexOf = (item: HTMLElement): number => Number(item.getAttribute(INDEX_ATTRIBUTE))

/** Gives 0 when the pointer is in the item's upper half, else 1. */
function placeLine(line: HTMLElement, item: HTMLElement, pointerY: number): number {
  const { top, height } = item.getBoundingClientRect()
  const half = pointerY < top + height / 2 ? 0 : 1
  line.style.top = `${item.offsetTop + half * item.offsetHeight}px`
  return half
}
