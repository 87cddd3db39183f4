/** A rectangle whose corners are round on the side away from the toolbox. */
export function compute_background_path(
  width: number,
  height: number,
  radius: number,
  at_right: boolean,
): string {
  const towards_workspace = at_right ? -1 : 1
  const across = towards_workspace * (width - radius)
  const corner = towards_workspace * radius
  const sweep = at_right ? 0 : 1
  return [
    `M ${at_right ? width : 0},0`,
    ['h', across],
    ['a', radius, radius, 0, 0, sweep, corner, radius],
    ['v', Math.max(0, height - 2 * radius)],
    ['a', radius, radius, 0, 0, sweep, -corner, radius],
    ['h', -across],
    'z',
  ]
    .flat()
    .join(' ')
}
