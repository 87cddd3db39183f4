import type { Doc } from 'ot-json1'

// Pictures and sounds are called like their files: two people may bring different ones of one name at the same
// moment.
import { isDeepEqual } from '#base/deepValues.ts'
import { asyncChangeImageFileId } from '#editor/store/actions/creators.ts'
import { dispatchEditorAction, editorStore } from '#editor/store/editorStore.ts'
import { selectSoundFileList } from '#editor/store/selectors.ts'
import { findFreeImageId, getImageFileList } from '#editor/store/widgets/imageFiles.ts'
import type { ImageFileRecord, SoundFileRecord } from '#work/records.ts'
import { getUniqueFileName } from '#work/uniqueNames.ts'

import { lookUp } from '../operations.ts'

export interface Documents {
  theirs: Doc
  sent: Doc
}

/**
 * Whoever hears of the other file calls his own by another name. `known` is what everybody had before, and
 * what was `sent` since may have reached `theirs`. Gives both without the files that have other names now.
 */
export const renameNamesakes = (known: Doc, documents: Documents): Documents =>
  renameSounds(known, renamePictures(known, documents))

const renamePictures = renamerOf<ImageFileRecord>('imageFileList', {
  getOwn: getImageFileList,
  rename({ id }, others) {
    const newId = findFreeImageId(id, [...getImageFileList(), ...others])
    dispatchEditorAction(asyncChangeImageFileId(newId, id))
  },
})

const getSounds = () => selectSoundFileList(editorStore.getState()).toArray()

const renameSounds = renamerOf<SoundFileRecord>('soundFileList', {
  getOwn: getSounds,
  rename({ id }, others) {
    const taken = [...getSounds(), ...others].flatMap((sound) => [sound.id, sound.name])
    const payload = { oldId: id, newId: getUniqueFileName(id, taken) }
    dispatchEditorAction({ type: 'ASYNC_CHANGE_SOUND_FILE_ID', payload })
  },
})

function renamerOf<File extends { id: string; md5?: string }>(
  list: string,
  { getOwn, rename }: { getOwn: () => File[]; rename: (own: File, others: File[]) => void },
) {
  const listFiles = (doc: Doc) => (lookUp(doc, [list]) ?? []) as unknown as File[]

  const withoutFile = (doc: Doc, file: File | undefined): Doc => {
    const files = listFiles(doc)
    const index = files.map((one) => isDeepEqual(one, file)).lastIndexOf(true)
    if (index < 0) return doc
    const others = files.filter((_, place) => place !== index)
    return { ...(doc as Record<string, Doc>), [list]: others as unknown as Doc }
  }

  return (known: Doc, { theirs, sent }: Documents): Documents => {
    // Most changes leave the list alone.
    if (listFiles(theirs) === listFiles(known)) return { theirs, sent }
    for (const file of [...getOwn()]) {
      const hasName = ({ id }: File) => id === file.id
      // An earlier file of that name may have gone.
      if (listFiles(known).some((one) => hasName(one) && one.md5 === file.md5)) continue
      const own = listFiles(sent).find(hasName)
      const namesakes = listFiles(theirs).filter(hasName)
      const isOwnAlone = namesakes.length === 1 && isDeepEqual(namesakes[0], own)
      if (!namesakes.length || isOwnAlone) continue
      rename(file, listFiles(theirs))
      theirs = withoutFile(theirs, own)
      sent = withoutFile(sent, own)
    }
    return { theirs, sent }
  }
}
