/** Two ways to do the same, ours and a bare one, timed by turns in one browser. */
export interface Comparison {
  what: string
  against: string
  /** The ratio of the medians that we want to stay below. */
  wanted: number
  /** Each does its work once and tells how many milliseconds it took. */
  ours: () => Promise<number>
  bare: () => Promise<number>
  /** What else the two differ in, told after they have run. */
  remark?: () => string
}

export async function timed(work: () => Promise<unknown> | void): Promise<number> {
  const start = performance.now()
  await work()
  return performance.now() - start
}
