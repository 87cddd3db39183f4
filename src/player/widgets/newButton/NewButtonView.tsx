/*
 * Draws the button with its icon and text. The font size follows from the button's size and sets
 * the size of a picture icon as well. The box gets its look either from a template or from a
 * picture, and both ways return the same shape: styles, plus the colour that text and icon take
 * while the button is disabled. Switches may hold truth values or texts, so they are compared as
 * text.
 */
import type { CSSProperties } from 'react'

import { cssUrl } from '#base/cssUrl.ts'
import { valueToText } from '#base/values.ts'
import { BUTTON_DEFAULT_ICON } from '#kit/defaultIcon.ts'
import { SvgIcon } from '#kit/SvgIcon.tsx'
import { resolveIconResource } from '#player/runtime/resources.ts'
import type { Size, WidgetRecord } from '#work/records.ts'
import { BackgroundMode, ImageResizeMode } from '#work/widgetTypes.ts'

import { useButtonPress } from '../button/useButtonPress.ts'
import { pictureOr } from '../shared/pictureOr.ts'
import { useReadableColour } from '../shared/useReadableColour.ts'
import { placeOf, spokenName, widgetElement } from '../shared/widgetElement.ts'
import {
  BUTTON_BACKGROUND_IMAGE,
  BUTTON_DEFAULT_MAX_FONT_SIZE,
  BUTTON_IMAGE_PADDING_X,
  BUTTON_IMAGE_PADDING_Y,
  BUTTON_MAX_FONT_SIZE,
  BUTTON_MAX_HEIGHT,
  BUTTON_MAX_WIDTH,
  BUTTON_MIN_FONT_SIZE,
  BUTTON_MIN_HEIGHT,
  BUTTON_MIN_WIDTH,
  BUTTON_TEMPLATE_PADDING_X,
  BUTTON_TEMPLATE_PADDING_Y,
  ButtonTemplateMode,
  type NewButtonAttributes,
} from './newButtonModel.ts'

import './newButton.css'

export function NewButtonView({ widget }: { widget: WidgetRecord }) {
  const attributes = widget.attributes as NewButtonAttributes
  const press = useButtonPress(widget, springBack)
  const textColour = useReadableColour(widget, attributes.textColor)
  const iconColour = useReadableColour(widget, attributes.iconColor)
  const backgroundColour = useReadableColour(widget, attributes.backgroundColor)

  const { size } = widget
  const { disabled, fontFamily } = attributes
  const isTextShown = isOn(attributes.textVisible)
  const isIconShown = isOn(attributes.iconVisible)
  const text = valueToText(attributes.text)
  // Without text the icon stands in the middle, whatever alignment is set.
  const alignment = isTextShown ? attributes.textAlign : 'center'
  const fontSize = fontSizeOf(size, attributes, isTextShown)
  const look = isImage(attributes)
    ? imageLook(size, attributes)
    : templateLook(size, attributes, backgroundColour)
  // The gap of 8 pixels is needed only between an icon and a text that isn't empty.
  const isSpaced = isIconShown && text !== ''
  // Aligned right, the row is reversed, so the icon stands to the right of the text and the gap
  // moves to that side. A visible text that isn't blank already names the button, so a label is
  // given only without one. The look comes after the placement and may override it, and the colour
  // comes last.
  return (
    <button
      {...widgetElement(widget, 'new-button-view')}
      {...press}
      type="button"
      aria-label={isTextShown && text.trim() ? undefined : spokenName(widget)}
      data-min-width={BUTTON_MIN_WIDTH}
      data-max-width={BUTTON_MAX_WIDTH}
      data-min-height={BUTTON_MIN_HEIGHT}
      data-max-height={BUTTON_MAX_HEIGHT}
      style={{
        ...placeOf(widget),
        fontSize,
        fontFamily,
        justifyContent: alignment,
        flexDirection: alignment === 'right' ? 'row-reverse' : 'row',
        ...look.style,
        color: disabled ? look.disabledColour : textColour,
      }}
    >
      {isIconShown && (
        <span
          className="new-button-icon"
          style={{ color: disabled ? look.disabledColour : iconColour }}
        >
          <ButtonIcon iconId={attributes.iconId} size={fontSize} />
        </span>
      )}
      {isTextShown && (
        <span
          className="new-button-text"
          dir="auto"
          style={
            isSpaced ? { [alignment === 'right' ? 'marginRight' : 'marginLeft']: 8 } : undefined
          }
        >
          {text}
        </span>
      )}
    </button>
  )
}

/** The small button still takes presses at its old edges, or quick ones there would be lost. */
function springBack(button: Element): void {
  // The mark stays for the 300 milliseconds of the animation and goes when that finishes.
  button.toggleAttribute('data-springs', true)
  const frames = { transform: ['scale(0.83)', 'scale(1)'], easing: 'ease' }
  button.animate(frames, 300).onfinish = () => button.removeAttribute('data-springs')
}

function ButtonIcon({ iconId, size }: { iconId: string | undefined; size: number }) {
  const icon = resolveIconResource(iconId) || BUTTON_DEFAULT_ICON
  // A text is the address of a picture, drawn as a square with the font size as its side. Its alt
  // text is empty because the button itself carries the name.
  if (typeof icon === 'string') return <img src={icon} width={size} height={size} alt="" />
  return <SvgIcon icon={icon} />
}

/** Programs and older works also write the text "true". */
const isOn = (value: unknown) => valueToText(value) === 'true'

/**
 * Any other mode, or none, is drawn as a template.
 */
const isImage = ({ backgroundMode }: NewButtonAttributes) => backgroundMode === BackgroundMode.IMAGE

/** As large as the button lets it, up to the size that the author allows. */
function fontSizeOf(
  { width, height }: Size,
  attributes: NewButtonAttributes,
  isTextShown: boolean,
): number {
  const [paddingX, paddingY] = isImage(attributes)
    ? [BUTTON_IMAGE_PADDING_X, BUTTON_IMAGE_PADDING_Y]
    : [BUTTON_TEMPLATE_PADDING_X, BUTTON_TEMPLATE_PADDING_Y]
  // A template button of 120 by 40 gives (120 - 24) / 1.5 = 64 and (40 - 16) / 1.5 = 16, so the
  // height decides and the size is 16. Without text, the author's limit for text doesn't apply and
  // the icon may grow to 80.
  const largest = Math.min(
    (width - 2 * paddingX) / 1.5,
    (height - 2 * paddingY) / 1.5,
    isTextShown ? (attributes.maxFontSize ?? BUTTON_DEFAULT_MAX_FONT_SIZE) : BUTTON_MAX_FONT_SIZE,
  )
  // The minimum is applied last and wins over the room there is: a template button of 36 by 36 has
  // room for 8 but still gets 12.
  return Math.floor(Math.max(largest, BUTTON_MIN_FONT_SIZE))
}

interface Look {
  style: CSSProperties
  disabledColour: string
}

function templateLook(
  { height }: Size,
  { templateMode, disabled }: NewButtonAttributes,
  colour: string | undefined,
): Look {
  const { CIRCLE_FILL, CIRCLE_OUTLINE, RECTANGLE_OUTLINE } = ButtonTemplateMode
  const isRound = templateMode === CIRCLE_FILL || templateMode === CIRCLE_OUTLINE
  // At a height of 40 the round forms get a radius of 20, which makes the ends half circles, and
  // the rectangles get 10.
  const borderRadius = isRound ? height / 2 : height / 4
  // Outlines use the colour for the border and stay white inside. A missing or unknown mode falls
  // through to the filled rectangle below.
  if (templateMode === CIRCLE_OUTLINE || templateMode === RECTANGLE_OUTLINE) {
    const border = `2px solid ${disabled ? '#e9e9e9' : colour}`
    return {
      style: { borderRadius, border, backgroundColor: 'white', padding: '0 10px' },
      disabledColour: '#e9e9e9',
    }
  }
  const backgroundColor = disabled ? '#cccccc' : colour
  const padding = `0 ${BUTTON_TEMPLATE_PADDING_X}px`
  return { style: { borderRadius, backgroundColor, padding }, disabledColour: '#e6e6e6' }
}

function imageLook(
  { width }: Size,
  { backgroundImage, imageResizeMode, disabled }: NewButtonAttributes,
): Look {
  // Below a width of 40 the two wide paddings would leave no room. At 36 the narrow ones leave 12
  // pixels.
  const isNarrow = width < 2 * BUTTON_IMAGE_PADDING_X
  // Unless the picture is to be contained, it is stretched to both sides of the button. The filter
  // takes the colour out of the whole button, not just the picture.
  return {
    style: {
      padding: `0 ${isNarrow ? BUTTON_TEMPLATE_PADDING_X : BUTTON_IMAGE_PADDING_X}px`,
      backgroundImage: cssUrl(pictureOr(BUTTON_BACKGROUND_IMAGE, backgroundImage)),
      backgroundSize: imageResizeMode === ImageResizeMode.CONTAIN ? 'contain' : '100% 100%',
      filter: disabled ? 'saturate(0) brightness(1.1)' : undefined,
    },
    disabledColour: '#7E7E7E',
  }
}
