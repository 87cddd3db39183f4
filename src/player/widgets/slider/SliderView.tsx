import { useEffect, useRef, useState, type CSSProperties } from 'react'

import { fadeColor, toCssColor } from '#base/colours.ts'
import { cssUrl } from '#base/cssUrl.ts'
import type { WidgetRecord } from '#work/records.ts'

import { pictureOr } from '../shared/pictureOr.ts'
import { placeOf, spokenName, widgetElement } from '../shared/widgetElement.ts'
import { listenToHandle, SLIDER_POINT, toPoint } from './sliderDrag.ts'
import { slideWithKey } from './sliderKeys.ts'
import {
  fractionOf,
  SLIDER_BACKGROUND_IMAGE,
  SLIDER_HANDLE_IMAGE,
  SLIDER_TRACK_IMAGE,
  type SliderAttributes,
} from './sliderModel.ts'
import { useTurnedPicture } from './useTurnedPicture.ts'

import './slider.css'

export function SliderView({ widget }: { widget: WidgetRecord }) {
  const { id, size } = widget
  const attributes = widget.attributes as object as SliderAttributes
  const element = useRef<HTMLDivElement>(null)
  const handle = useRef<HTMLDivElement>(null)
  const [isPressed, setPressed] = useState(false)
  useEffect(
    () => listenToHandle(handle.current!, { id, element: element.current!, setPressed }),
    [id],
  )

  const isVertical = attributes.direction === 'VERTICAL'
  const isPicture = attributes.sliderType === 'IMAGE'
  const thickness = isVertical ? size.width : size.height
  const look: Look = { attributes, thickness, isVertical, isPressed }
  return (
    <div
      {...widgetElement(widget, isVertical ? 'slider-view slider-view-vertical' : 'slider-view')}
      ref={element}
      role="slider"
      tabIndex={0}
      aria-label={spokenName(widget)}
      aria-valuenow={attributes.value}
      aria-valuemin={attributes.minValue}
      aria-valuemax={attributes.maxValue}
      aria-orientation={isVertical ? 'vertical' : 'horizontal'}
      aria-disabled={Boolean(attributes.disabled)}
      onKeyDown={(event) => slideWithKey(event, id, attributes)}
      style={
        {
          ...placeOf(widget),
          filter: isPicture && attributes.disabled ? 'saturate(0)' : undefined,
          [SLIDER_POINT]: toPoint(fractionOf(attributes)),
        } as CSSProperties
      }
    >
      {isPicture ? <PictureBar {...attributes} /> : <TemplateBar {...look} />}
      <div
        ref={handle}
        className="slider-handle"
        style={isPicture ? pictureHandle(look) : templateHandle(look)}
      >
        {!isPicture && attributes.mode === 'PRIMARY' && <Grip {...look} />}
      </div>
    </div>
  )
}

interface Look {
  attributes: SliderAttributes
  thickness: number
  isVertical: boolean
  isPressed: boolean
}

const colourOf = ({ disabled, color }: SliderAttributes) => (disabled ? '#ccc' : color)

function TemplateBar({ attributes, thickness }: Look) {
  const colour = colourOf(attributes)
  return (
    <div className="slider-bar slider-bar-template" style={{ borderRadius: thickness / 2 }}>
      <div style={{ backgroundColor: fadeColor(colour, 0.2) }} />
      <div className="slider-filled" style={{ backgroundColor: toCssColor(colour) }} />
    </div>
  )
}

function PictureBar(attributes: SliderAttributes) {
  const { direction } = attributes
  const background = useTurnedPicture(
    pictureOr(SLIDER_BACKGROUND_IMAGE, attributes.backgroundImageFileId),
    attributes.backgroundImageDirection,
    direction,
  )
  const track = useTurnedPicture(
    pictureOr(SLIDER_TRACK_IMAGE, attributes.trackImageFileId),
    attributes.trackImageDirection,
    direction,
  )
  return (
    <div className="slider-bar">
      <div style={{ backgroundImage: background && cssUrl(background) }} />
      <div className="slider-filled" style={{ backgroundImage: track && cssUrl(track) }} />
    </div>
  )
}

function templateHandle({ attributes, thickness, isVertical, isPressed }: Look): CSSProperties {
  const colour = colourOf(attributes)
  const [length, breadth, borderWidth, borderRadius] =
    attributes.mode === 'PRIMARY'
      ? [1.6 * thickness, thickness, thickness / 10, thickness / 2.5]
      : [1.4 * thickness, 1.4 * thickness, thickness / 3.2, 0.7 * thickness]
  return {
    width: isVertical ? breadth : length,
    height: isVertical ? length : breadth,
    border: `${borderWidth}px solid ${toCssColor(colour)}`,
    borderRadius,
    backgroundColor: '#fff',
    boxShadow: isPressed ? `0 0 0 6px ${fadeColor(colour, 0.3)}` : undefined,
  }
}

/** Two short lines. */
function Grip({ attributes, thickness }: Look) {
  const { direction = 'HORIZONTAL', handleImageDirection } = attributes
  const isUpright = (handleImageDirection || 'HORIZONTAL') === direction
  const lines = `2px solid ${toCssColor(colourOf(attributes))}`
  const [length, gap] = [0.56 * thickness, 0.2 * thickness]
  return (
    <i
      className="slider-grip"
      style={
        isUpright
          ? { width: gap, height: length, borderLeft: lines, borderRight: lines }
          : { width: length, height: gap, borderTop: lines, borderBottom: lines }
      }
    />
  )
}

function pictureHandle({ attributes, thickness, isVertical, isPressed }: Look): CSSProperties {
  const { handleImageFileId, handleImageDirection, handleImageRatio = 2 } = attributes
  const isDrawnVertical = handleImageDirection === 'VERTICAL'
  const turn = isDrawnVertical === isVertical ? 0 : isDrawnVertical ? 90 : -90
  return {
    width: thickness * handleImageRatio,
    height: thickness * handleImageRatio,
    backgroundImage: cssUrl(pictureOr(SLIDER_HANDLE_IMAGE, handleImageFileId)),
    transform: `translate(-50%, -50%) rotate(${turn}deg) scale(${isPressed ? 1.1 : 1})`,
  }
}
