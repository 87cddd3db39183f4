// Whether a file that the author chose can become a picture or a sound of the work.
import {
  createObjectUrl,
  getAudioDuration,
  getFileExtension,
  getImageNaturalSize,
} from './files.ts'
import { getMessage } from './messages.ts'
import './messages/editorMessages.ts'

export interface FileCheckResult {
  status: 'success' | 'fail'
  file: File
  /** What is wrong, in the caller's language; empty on success. */
  message: string
}

const IMAGE_EXTENSIONS = ['.gif', '.jpeg', '.png', '.svg', '.bmp', '.jpg']
const SOUND_EXTENSIONS = ['.mp3', '.oga', '.wav', '.weba', '.aac']
const MEGABYTE = 1048576

export async function checkImageFile(
  file: File,
  language: string,
  extensions: readonly string[] = IMAGE_EXTENSIONS,
): Promise<FileCheckResult> {
  const isGif = getFileExtension(file.name) === '.gif'
  return check(file, language, {
    isReadable: await canOpen(file, extensions, getImageNaturalSize),
    maxSize: (isGif ? 10 : 5) * MEGABYTE,
    tooLarge: isGif ? 'tooLargeGifImage' : 'tooLargeImage',
    noName: 'imageNameError',
  })
}

export const checkSoundFile = async (file: File, language: string): Promise<FileCheckResult> =>
  check(file, language, {
    isReadable: await canOpen(file, SOUND_EXTENSIONS, getAudioDuration),
    maxSize: 10 * MEGABYTE,
    tooLarge: 'tooLargeSound',
    noName: 'soundNameError',
  })

interface Rules {
  isReadable: boolean
  maxSize: number
  tooLarge: string
  noName: string
}

function check(file: File, language: string, rules: Rules): FileCheckResult {
  const problem = findProblem(file, rules)
  if (!problem) return { status: 'success', file, message: '' }
  return { status: 'fail', file, message: getMessage(language, problem) ?? problem }
}

function findProblem(file: File, { isReadable, maxSize, tooLarge, noName }: Rules) {
  if (!isReadable) return 'illegalFormat'
  if (!file.name.slice(0, file.name.lastIndexOf('.')).trim()) return noName
  return file.size > maxSize ? tooLarge : undefined
}

async function canOpen(
  file: File,
  extensions: readonly string[],
  open: (address: string) => Promise<unknown>,
): Promise<boolean> {
  if (!extensions.includes(getFileExtension(file.name))) return false
  const address = createObjectUrl(file)
  try {
    await open(address)
    return true
  } catch {
    return false
  } finally {
    URL.revokeObjectURL(address)
  }
}
