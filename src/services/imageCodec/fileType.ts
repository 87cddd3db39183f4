const SIGNATURES: [RegExp, string][] = [
  [/^\x89PNG/, 'image/png'],
  [/^\xff\xd8\xff/, 'image/jpeg'],
  [/^GIF8/, 'image/gif'],
  [/^RIFF.{4}WEBP/s, 'image/webp'],
  [/^BM/, 'image/bmp'],
]

/** What a picture's first bytes tell of its kind; nothing for any other file. */
export function fileType(bytes: ArrayBuffer): { mime: string } | undefined {
  const start = String.fromCharCode(...new Uint8Array(bytes.slice(0, 12)))
  const mime = SIGNATURES.find(([signature]) => signature.test(start))?.[1]
  return mime ? { mime } : undefined
}
