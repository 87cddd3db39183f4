import type { PictureOptions } from '#player/core/shellPlugins.ts'

import { install, later } from './install.ts'
import { isRefused } from './permissions.ts'

const REFUSED = 20

/** What the player asked of the camera and the photo library. */
export const pictureRequests: PictureOptions[] = []

install('navigator.camera', {
  getPicture(taken, failed, options) {
    pictureRequests.push(options)
    if (isRefused('CAMERA')) later(failed, REFUSED)
    else later(taken, 'file:///storage/photo.jpg')
  },
})

install('navigator.device.capture', {
  captureVideo(recorded, failed) {
    if (isRefused('CAMERA')) later(failed, { code: REFUSED })
    else later(recorded, [{ fullPath: 'file:///storage/video.mp4' }])
  },
})
