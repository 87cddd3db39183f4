export interface OptiPng {
  /** The memory of the module: a new view each time it grows. */
  readonly HEAPU8: Uint8Array<ArrayBuffer>
  _malloc: (size: number) => number
  _free: (address: number) => void
  /** The size of the result, 0 when the PNG can't be read. */
  _compress_png: (address: number, size: number, level: number) => number
  _result_ptr: () => number
  _free_result: () => void
}

export default function createOptiPng(options: {
  locateFile: (name: string) => string
}): Promise<OptiPng>
