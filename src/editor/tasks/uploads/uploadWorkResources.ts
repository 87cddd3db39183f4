// The uploads for the open work. Nothing is uploaded for guests. During an upload its file may be removed,
// and another one take its name: that one must not get the address.
import { settleAll } from '#base/settleAll.ts'
import { oTHelper } from '#editor/coedit/oTHelper.ts'
import { changeIconUrl, changeSoundUrl } from '#editor/store/actions/creators.ts'
import { dispatchEditorAction, editorStore } from '#editor/store/editorStore.ts'
import { selectIconFileList, selectSoundFileList, selectUserInfo } from '#editor/store/selectors.ts'
import { getImageFileList } from '#editor/store/widgets/imageFiles.ts'

import {
  isOnlyLocal,
  uploadIconRecords,
  uploadImageRecords,
  uploadSoundRecords,
} from './uploadResources.ts'

const isSignedIn = () => Boolean(selectUserInfo(editorStore.getState()))
const getSounds = () => selectSoundFileList(editorStore.getState())
const getIcons = () => selectIconFileList(editorStore.getState())

export async function uploadImageResources(): Promise<void> {
  if (!isSignedIn()) return
  await uploadImageRecords(getImageFileList(), (image) => {
    if (!getImageFileList().includes(image)) return
    oTHelper.imageFileList?.clientOp.replaceImageFileCdnUrl(image.id, image.cdnUrl)
  })
}

export async function uploadSoundResources(): Promise<void> {
  if (!isSignedIn()) return
  // Copies: the store's records must not change in place.
  const sounds = getSounds().map((sound) => ({ ...sound }))
  await uploadSoundRecords(sounds, ({ id, cdnUrl, source }) => {
    if (!getSounds().some((sound) => sound.id === id && sound.source === source)) return
    dispatchEditorAction(changeSoundUrl(id, cdnUrl))
    oTHelper.soundFileList?.clientOp.replaceSoundFileCdnUrl(id, cdnUrl)
  })
}

export async function uploadIconResources(): Promise<void> {
  if (!isSignedIn()) return
  const icons = getIcons().map((icon) => ({ ...icon }))
  await uploadIconRecords(icons, ({ id, cdnUrl, source }) => {
    if (!getIcons().some((icon) => icon.id === id && icon.source === source)) return
    dispatchEditorAction(changeIconUrl(id, cdnUrl))
    oTHelper.iconFileList?.clientOp.replaceIconFileCdnUrl(id, cdnUrl)
  })
}

/** Before others get the work: fails when they would miss a picture or sound. */
export async function uploadMissingResources(): Promise<void> {
  if (!isSignedIn()) return
  const uploads = [uploadImageResources(), uploadSoundResources(), uploadIconResources()]
  await settleAll(uploads)
  const missing = [...getImageFileList(), ...getSounds(), ...getIcons()].find(isOnlyLocal)
  if (missing) throw new Error(`${missing.id} isn't uploaded`)
}
