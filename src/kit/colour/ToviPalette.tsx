import {
  forwardRef,
  useEffect,
  useImperativeHandle,
  useRef,
  useState,
  type CSSProperties,
} from 'react'
import { useDispatch } from 'react-redux'

import { isLightColor, isValidColor } from '#base/colours.ts'
import { formatIntlMessage } from '#base/messages.ts'
import '#base/messages/editorMessages.ts'

import { IconFont } from '../IconFont.tsx'
import { useShownBeside } from '../useShownBeside.ts'

import './palette.css'
import {
  beginPaletteHistory,
  notePickedColor,
  rememberPickedColor,
  usePaletteHistory,
} from './paletteHistory.ts'
import { presetColors } from './presetColors.ts'
import { sampleScreenColor } from './screenSampler.ts'
import { ToviColorPicker } from './ToviColorPicker.tsx'
import { ToviColorSwatch } from './ToviColorSwatch.tsx'

interface ToviPaletteProps {
  /** The first colour: later ones are not followed. */
  value?: string
  defaultValue?: string
  /** While the pointer is held more colours may follow. */
  onChange?: (color: string, isPointerHeld: boolean) => void
  /** The palette asks to be closed: something was pressed outside it. */
  onClose?: (color: string) => void
  style?: CSSProperties
}

export interface ToviPaletteHandle {
  /** Reports nothing. */
  setRGBA(color: string): void
}

/** Presets, the colours used last, and a picker for all others. */
export const ToviPalette = forwardRef<ToviPaletteHandle, ToviPaletteProps>(function ToviPalette(
  { value, defaultValue = '#000000ff', onChange, onClose, style },
  handle,
) {
  const dispatch = useDispatch()
  const root = useRef<HTMLDivElement>(null)
  const picker = useRef<HTMLDivElement>(null)
  const isPointerHeld = usePointerHeld()
  const [isPickerOpen, setPickerOpen] = useState(false)
  useShownBeside(picker, isPickerOpen)
  const [color, setColor] = useState(() => {
    const first = isValidColor(value) ? value : defaultValue
    // Already now: the caller measures the palette's first drawing to find it a place.
    beginPaletteHistory(first)
    return first
  })
  const history = usePaletteHistory()
  // What is reported late must not tell an older colour.
  const currentColor = useRef(color)

  const show = (next: string) => {
    currentColor.current = next
    setColor(next)
  }
  const choose = (next: string) => {
    if (next === currentColor.current) return
    show(next)
    notePickedColor(next)
    onChange?.(next, isPointerHeld.current)
  }
  /** Tells the final colour after those that were dragged. */
  const reportAgain = () => onChange?.(currentColor.current, isPointerHeld.current)
  const closePicker = () => {
    if (!isPickerOpen) return
    setPickerOpen(false)
    reportAgain()
  }
  useImperativeHandle(handle, () => ({ setRGBA: show }))

  useEffect(() =>
    listenForPresses(({ target }, stop) => {
      if (root.current?.contains(target as Node)) return
      stop()
      closePicker()
      onClose?.(currentColor.current)
      dispatch({ type: 'HIDE_BLOCK_PALETTE' })
      rememberPickedColor()
    }),
  )

  // The page may have closed it before it hears of the press.
  useEffect(() => rememberPickedColor, [])

  const sample = () =>
    sampleScreenColor(choose, () => {
      const message = formatIntlMessage('colorPicker.eyeDropperTips')
      dispatch({ type: 'SHOW_COMMON_TOAST_INFO', payload: { message } })
    })

  return (
    <div ref={root} className="tovi-palette" style={style}>
      <div className="tovi-palette-body" onClick={closePicker}>
        {presetColors.map((preset) => (
          <ToviColorSwatch
            key={preset}
            color={preset}
            selected={preset === color}
            className={preset === color ? selectedClass(preset) : undefined}
            onClick={choose}
          />
        ))}
      </div>
      <div className="tovi-palette-history-color" onClick={closePicker}>
        <div className="tovi-palette-history-title">{formatIntlMessage('colorPicker.history')}</div>
        <div className="tovi-palette-history-color-list">
          {history.map((used) => (
            <ToviColorSwatch key={used} color={used} onClick={choose} />
          ))}
        </div>
      </div>
      <div className="tovi-palette-more-color-box">
        <button
          type="button"
          className="tovi-palette-more-color"
          aria-expanded={isPickerOpen}
          onClick={() => (isPickerOpen ? closePicker() : setPickerOpen(true))}
        >
          <span className="tovi-palette-more-image" />
          <span className="tovi-palette-more-title">{formatIntlMessage('colorPicker.more')}</span>
          <IconFont type="icon-fold" className="tovi-palette-more-arrow" />
        </button>
      </div>
      {isPickerOpen && (
        <div ref={picker} className="tovi-palette-picker">
          <div
            className="tovi-palette-picker-popover"
            onBlur={({ currentTarget, relatedTarget }) => {
              if (!currentTarget.contains(relatedTarget)) reportAgain()
            }}
          >
            <button type="button" className="tovi-palette-icon-picker-box" onClick={sample}>
              <IconFont type="icon-picker-color" />
            </button>
            <ToviColorPicker color={color} handleColorChange={choose} />
          </div>
        </div>
      )}
    </div>
  )
})

const selectedClass = (color: string) =>
  `tovi-palette-${isLightColor(color) ? 'light' : 'dark'}-color-selected`

/** True from a press anywhere on the page until it ends. */
function usePointerHeld() {
  const isHeld = useRef(false)
  useEffect(() => {
    const hold = () => (isHeld.current = true)
    const release = () => (isHeld.current = false)
    const stops = [
      listen(['mousedown', 'touchstart'], hold),
      listen(['mouseup', 'touchend', 'touchcancel'], release),
    ]
    return () => stops.forEach((stop) => stop())
  }, [])
  return isHeld
}

/** Every press and turn of the wheel, before its target hears of it. */
function listenForPresses(onPress: (event: Event, stop: () => void) => void): () => void {
  const stop = listen(['mousedown', 'touchstart', 'wheel'], (event) => {
    if (!isEchoOfTouch(event)) onPress(event, stop)
  })
  return stop
}

/** A tap sends a mouse press after the finger has left. The one that opened the palette would close it. */
function isEchoOfTouch(event: Event): boolean {
  const { sourceCapabilities } = event as { sourceCapabilities?: { firesTouchEvents: boolean } }
  return event.type === 'mousedown' && Boolean(sourceCapabilities?.firesTouchEvents)
}

function listen(types: string[], listener: (event: Event) => void): () => void {
  const options = { capture: true, passive: true }
  for (const type of types) document.addEventListener(type, listener, options)
  return () => {
    for (const type of types) document.removeEventListener(type, listener, options)
  }
}
