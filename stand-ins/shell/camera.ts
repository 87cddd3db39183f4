import type { PictureOptions } from '#player/core/shellPlugins.ts'

import { install, later } from './install.ts'
import { isRefused } from './permissions.ts'

const REFUSED = 20

/** What the player asked of the camera and the photo library. */
export const pictureRequests: PictureOptions[] = []

let picture: string | undefined = 'file:///storage/photo.jpg'

install('navigator.camera', {
  getPicture(taken, failed, options) {
    pictureRequests.push(options)
    if (isRefused('CAMERA')) later(failed, REFUSED)
    else if (picture) later(taken, picture)
    else later(failed, 'No Image Selected')
  },
})

install('navigator.device.capture', {
  captureVideo(recorded, failed) {
    if (isRefused('CAMERA')) later(failed, { code: REFUSED })
    else later(recorded, [{ fullPath: 'file:///storage/video.mp4' }])
  },
})

/** The picture that the user takes or picks from now on; without one the user goes back. */
export const willShow = (address?: string) => {
  picture = address
}
