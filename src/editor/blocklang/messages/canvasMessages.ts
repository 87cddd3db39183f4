/**
 * Labels for the two coordinates of a position.
 */
export const canvasMessages = {
  PARAM_POSITION_X: 'X坐标',
  PARAM_POSITION_Y: 'Y坐标',
}
