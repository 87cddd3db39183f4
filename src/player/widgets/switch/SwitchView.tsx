/*
 * Draws a switch either as a coloured track with a knob or as one of two pictures, and turns it
 * over when tapped. Both drawings sit in the same outer element, which stores the opposite state,
 * logs the tap and then calls back for the animation. The drawing follows the record; animations
 * only bridge the moment after a tap. The state has to be stored before the callback, because the
 * knob's animation reads it again to see whether the change has lasted.
 */
import { useRef, useState, type ReactNode } from 'react'

import { fadeColor, toCssColor } from '#base/colours.ts'
import { cssUrl } from '#base/cssUrl.ts'
import { runtimeLog } from '#player/core/runtimeLog.ts'
import type { WidgetRecord } from '#work/records.ts'
import { MAX_HEIGHT, MAX_WIDTH } from '#work/widgetTypes.ts'

import { pictureOr } from '../shared/pictureOr.ts'
import { pressedByKeys } from '../shared/pressedByKeys.ts'
import { placeOf, spokenName, widgetElement } from '../shared/widgetElement.ts'
import { SWITCH_DEFAULTS, type SwitchAttributes } from './switchModel.ts'
import { getSwitchWidgetState, setSwitchWidgetState } from './switchOperations.ts'

import './switch.css'

const { minWidth, minHeight, templateRatio, openImage, closeImage } = SWITCH_DEFAULTS

/** The length of each step that a tap's animation takes. */
const STEP_MS = 100

/**
 * A missing mode also leads to the template. The two are separate components, so a change of mode
 * drops any animation state.
 */
export const SwitchView = ({ widget }: { widget: WidgetRecord }) =>
  widget.attributes.backgroundMode === 'IMAGE' ? (
    <PictureSwitch widget={widget} />
  ) : (
    <TemplateSwitch widget={widget} />
  )

function TemplateSwitch({ widget }: { widget: WidgetRecord }) {
  const { value, disabled, mode, color } = widget.attributes as SwitchAttributes
  const knob = useRef<HTMLDivElement>(null)
  const isPrimary = mode === 'PRIMARY'
  // The largest drawing of the fixed ratio that fits the widget, once each side has been raised to
  // its minimum. A widget of 90 by 40 gives min(90, 72) = 72 wide and 40 high, which leaves the
  // knob 32 to travel.
  const width = Math.min(
    Math.max(widget.size.width, minWidth),
    Math.max(widget.size.height, minHeight) * templateRatio,
  )
  const height = width / templateRatio
  const travel = width - height

  const slide = () => {
    // The knob is drawn at its new end already, unless the program has set the switch back.
    if (isPrimary || getSwitchWidgetState(widget.id) === value) return
    // `value` is still the state before the tap. Going from on to off, the knob's new place is 0,
    // so it starts shifted by +travel, where it was, and glides to no shift at all.
    const from = `translateX(${value ? travel : -travel}px)`
    knob.current?.animate([{ transform: from }, { transform: 'none' }], {
      duration: STEP_MS,
      easing: 'ease-out',
    })
  }

  const offColour = fadeColor('#000', disabled ? 0.1 : 0.2)
  const onColour = isPrimary ? toCssColor(color) : fadeColor(color, 0.3)
  // A disabled switch has the colours of one that is off, even when it is on; only the knob's
  // place still tells the state.
  const isLit = value && !disabled
  return (
    <SwitchElement widget={widget} afterTap={slide}>
      <div className={isPrimary ? 'switch-primary' : 'switch-default'} style={{ width, height }}>
        <div className="switch-track" style={{ borderRadius: height / 2 }}>
          <div style={{ backgroundColor: isLit ? onColour : offColour }} />
        </div>
        <div
          ref={knob}
          className="switch-knob"
          style={{
            left: value ? travel : 0,
            width: height,
            backgroundColor: isLit && !isPrimary ? toCssColor(color) : '#ffffff',
          }}
        />
      </div>
    </SwitchElement>
  )
}

const SHOWN = { transform: 'none', opacity: 1 }
const GONE = { transform: 'scale(0.9)', opacity: 0 }

function PictureSwitch({ widget }: { widget: WidgetRecord }) {
  const attributes = widget.attributes as SwitchAttributes
  const isOn = Boolean(attributes.value)
  const box = useRef<HTMLDivElement>(null)
  const step = useRef<Animation>()
  /** The state whose picture a tap's animation holds, whatever the record says meanwhile. */
  const [held, setHeld] = useState<boolean>()

  const play = (frames: Keyframe[], next: () => void) => {
    // A cancelled animation never reports its finish, so the steps of an earlier tap cannot change
    // the held picture during a new one.
    step.current?.cancel()
    step.current = box.current?.animate(frames, STEP_MS)
    if (step.current) step.current.onfinish = next
  }
  const swap = () => {
    // `isOn` is the state before the tap. Tapping a switch that is on holds true while the old
    // picture fades, then false while the new one appears, 100 ms each.
    setHeld(isOn)
    play([SHOWN, GONE], () => {
      setHeld(!isOn)
      // Undefined hands the picture back to the record, which matters if a program has set the
      // switch again meanwhile.
      play([GONE, SHOWN], () => setHeld(undefined))
    })
  }

  // A held false is a real state, the closed picture, so only undefined may fall through to the
  // record.
  const picture =
    (held ?? isOn)
      ? pictureOr(openImage, attributes.backgroundOpenImage)
      : pictureOr(closeImage, attributes.backgroundCloseImage)
  return (
    <SwitchElement widget={widget} afterTap={swap}>
      <div
        ref={box}
        className="switch-picture"
        style={{
          backgroundImage: cssUrl(picture),
          backgroundSize: attributes.imageResizeMode === 'contain' ? 'contain' : '100% 100%',
        }}
      />
    </SwitchElement>
  )
}

interface SwitchElementProps {
  widget: WidgetRecord
  afterTap: () => void
  children: ReactNode
}

function SwitchElement({ widget, afterTap, children }: SwitchElementProps) {
  const { id, type } = widget
  const { backgroundMode, disabled, value } = widget.attributes as SwitchAttributes
  const tap = () => {
    if (disabled) return
    setSwitchWidgetState(id, !value)
    // `value` is the old state, so the message names the one just asked for.
    const message = value ? 'onSwitchChangeFalse' : 'onSwitchChangeTrue'
    runtimeLog.playerWidgetLog({ widgetId: id, widgetType: type, message })
    afterTap()
  }
  // Only pictures need the filter: the template picks its own colours when disabled.
  const isGrey = disabled && backgroundMode === 'IMAGE'
  return (
    <div
      {...widgetElement(widget, 'switch-view')}
      {...pressedByKeys}
      role="switch"
      aria-label={spokenName(widget)}
      aria-checked={Boolean(value)}
      aria-disabled={Boolean(disabled)}
      data-min-width={minWidth}
      data-min-height={minHeight}
      data-max-width={MAX_WIDTH}
      data-max-height={MAX_HEIGHT}
      style={{
        ...placeOf(widget),
        minWidth,
        minHeight,
        filter: isGrey ? 'saturate(0) brightness(1.1)' : undefined,
      }}
      onClick={tap}
    >
      {children}
    </div>
  )
}
