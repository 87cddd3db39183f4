export const EaseType = { QUAD: 0, BOUNCE: 1 } as const
export type EaseType = (typeof EaseType)[keyof typeof EaseType]

/** How far a movement has come at that part of its time, both from 0 to 1. */
export function ease(type: EaseType, part: number): number {
  return type === EaseType.BOUNCE ? bounce(part) : 1 - (1 - part) ** 2
}

function bounce(part: number): number {
  const height = 7.5625
  const length = 2.75
  if (part < 1 / length) return height * part ** 2
  if (part < 2 / length) return height * (part - 1.5 / length) ** 2 + 0.75
  if (part < 2.5 / length) return height * (part - 2.25 / length) ** 2 + 0.9375
  return height * (part - 2.625 / length) ** 2 + 0.984375
}
