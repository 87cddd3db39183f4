import { loadPart } from '#base/loaders.ts'

export const loadMinifier = () => loadPart(import('terser').then(({ minify }) => minify))

/** The same program in fewer letters; the text itself when it can't be done. */
export async function minifyProgram(text: string): Promise<string> {
  try {
    const minify = await loadMinifier()
    // What blocks write has nothing to shorten but spaces and remarks. Names stay: the runtime goes by them.
    const { code } = await minify(text, { compress: false, mangle: false })
    return code ?? text
  } catch (error) {
    console.error(error)
    return text
  }
}
