// A picture is called like its file: two people may bring different ones of one name at the same moment.
import { isDeepEqual } from '#base/deepValues.ts'
import { asyncChangeImageFileId } from '#editor/store/actions/creators.ts'
import { dispatchEditorAction } from '#editor/store/editorStore.ts'
import { findFreeImageId, getImageFileList } from '#editor/store/widgets/imageFiles.ts'
import type { ImageFileRecord } from '#work/records.ts'
import type { Doc } from 'ot-json1'

import { lookUp } from '../operations.ts'

const LIST = 'imageFileList'
const listPictures = (doc: Doc) => (lookUp(doc, [LIST]) ?? []) as unknown as ImageFileRecord[]

export interface Documents {
  theirs: Doc
  sent: Doc
}

/**
 * Whoever hears of the other picture calls his own by another name. `known` is what everybody had before, and
 * what was `sent` since may have reached `theirs`. Gives both without the pictures that have other names now.
 */
export function renameNamesakes(known: Doc, { theirs, sent }: Documents): Documents {
  // Most changes leave the list alone.
  if (listPictures(theirs) === listPictures(known)) return { theirs, sent }
  const hasName = (name: string) => (picture: ImageFileRecord) => picture.id === name
  for (const { id, extension } of [...getImageFileList()]) {
    if (listPictures(known).some(hasName(id))) continue
    const own = listPictures(sent).find(hasName(id))
    const namesakes = listPictures(theirs).filter(hasName(id))
    const isOwnAlone = namesakes.length === 1 && isDeepEqual(namesakes[0], own)
    if (!namesakes.length || isOwnAlone) continue
    const taken = [...getImageFileList(), ...listPictures(theirs)]
    dispatchEditorAction(asyncChangeImageFileId(findFreeImageId(id, extension, taken), id))
    theirs = withoutPicture(theirs, own)
    sent = withoutPicture(sent, own)
  }
  return { theirs, sent }
}

function withoutPicture(doc: Doc, picture: ImageFileRecord | undefined): Doc {
  const pictures = listPictures(doc)
  const index = pictures.map((one) => isDeepEqual(one, picture)).lastIndexOf(true)
  if (index < 0) return doc
  const others = pictures.filter((_, place) => place !== index)
  return { ...(doc as Record<string, Doc>), [LIST]: others as unknown as Doc }
}
