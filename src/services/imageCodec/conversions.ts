// Pictures from one form into another: pixels, bytes, blobs, files, data addresses.
import { createPen } from './createPen.ts'

/** The picture in the format of that type; PNG for a type that the browser can't write. */
export async function imagedata_to_blob(
  picture: ImageData,
  type: string,
  quality?: number,
): Promise<Blob> {
  const pen = createPen(picture, 'Canvas not initialized')
  pen.putImageData(picture, 0, 0)
  const blob = await new Promise<Blob | null>((resolve) =>
    pen.canvas.toBlob(resolve, type, quality),
  )
  if (!blob) throw new Error('Encoding failed')
  return blob
}

export const blob_to_arrayBuffer = (blob: Blob): Promise<ArrayBuffer> => blob.arrayBuffer()

export const get_file_from_array_buffer = (bytes: BlobPart, type: string, name: string): File =>
  new File([bytes], name, { type })

export function get_base64_img_from_array_buffer(bytes: ArrayBuffer, type: string): string {
  let text = ''
  // All at once would be more arguments than a call takes.
  for (let start = 0; start < bytes.byteLength; start += 10_000) {
    text += String.fromCharCode(...new Uint8Array(bytes.slice(start, start + 10_000)))
  }
  return `data:${type};base64,${btoa(text)}`
}
