import { settings } from '#base/settings.ts'

const SliderStyle = { DEFAULT: 'DEFAULT', PRIMARY: 'PRIMARY' } as const
type SliderStyle = (typeof SliderStyle)[keyof typeof SliderStyle]

/** A vertical slider has its least value at the bottom. */
export const SliderDirection = { HORIZONTAL: 'HORIZONTAL', VERTICAL: 'VERTICAL' } as const
export type SliderDirection = (typeof SliderDirection)[keyof typeof SliderDirection]

const SliderType = { TEMPLATE: 'TEMPLATE', IMAGE: 'IMAGE' } as const
type SliderType = (typeof SliderType)[keyof typeof SliderType]

export interface SliderAttributes {
  value: number
  minValue: number
  maxValue: number
  step: number
  direction?: SliderDirection
  sliderType?: SliderType
  mode?: SliderStyle
  color?: string
  disabled?: boolean

  // The pictures, each with the direction it was drawn for.
  handleImageFileId?: string
  handleImageDirection?: SliderDirection
  /** The size of the picture by the bar's thickness. */
  handleImageRatio?: number
  backgroundImageFileId?: string
  backgroundImageDirection?: SliderDirection
  trackImageFileId?: string
  trackImageDirection?: SliderDirection
}

const pictureAddress = (part: string) =>
  `${settings.staticFileBase}tovi/image/slider_default_${part}_image.png?v=2`

export const SLIDER_HANDLE_IMAGE = pictureAddress('handle')
export const SLIDER_BACKGROUND_IMAGE = pictureAddress('background')
export const SLIDER_TRACK_IMAGE = pictureAddress('track')

export interface SliderStop {
  value: number
  /** Where it lies on the bar: 0 is the start, 1 the end. */
  fraction: number
}

/** The stop nearest to a point of the bar. One more follows the last whole step: the maximum. */
export function stopNear(
  offset: number,
  length: number,
  { minValue, maxValue, step }: Pick<SliderAttributes, 'minValue' | 'maxValue' | 'step'>,
): SliderStop {
  const stepCount = Math.max(maxValue - minValue, 1) / step
  const pitch = length / stepCount
  // Asked of the point itself: divided by the pitch, the very end may come out below the last step.
  const steps = offset >= length ? Math.ceil(stepCount) : Math.round(Math.max(offset, 0) / pitch)
  // Programs show the value: three steps of 0.1 are 0.3, not 0.30000000000000004.
  const value = Number((minValue + steps * step).toPrecision(15))
  return { value: Math.min(value, maxValue), fraction: Math.min(steps / stepCount, 1) }
}

/** Where the value lies. With nothing to choose the bar is full. */
export const fractionOf = ({ value, minValue, maxValue }: SliderAttributes): number =>
  minValue === maxValue && value === maxValue
    ? 1
    : (value - minValue) / Math.max(maxValue - minValue, 1)
