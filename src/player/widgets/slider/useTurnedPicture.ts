import { useEffect, useState } from 'react'

import { rotateImage } from '#base/files.ts'

import type { SliderDirection } from './sliderModel.ts'

/** The picture, or a copy turned by a quarter once it is made, when it was drawn for the other direction. */
export function useTurnedPicture(
  address: string,
  drawnFor: SliderDirection = 'HORIZONTAL',
  direction: SliderDirection = 'HORIZONTAL',
): string | undefined {
  const [copy, setCopy] = useState<string>()
  const isOther = drawnFor !== direction
  useEffect(() => {
    if (!isOther) return undefined
    let isNewest = true
    const show = (picture?: string) => {
      if (isNewest) setCopy(picture)
    }
    rotateImage(address, drawnFor === 'VERTICAL' ? 90 : -90).then(show, () => show())
    return () => {
      isNewest = false
    }
  }, [address, drawnFor, isOther])
  return isOther ? copy : address
}
