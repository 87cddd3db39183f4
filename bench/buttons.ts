/** Thirty buttons as plain data: the bare page loads nothing of ours with them. */
export const buttons = Array.from({ length: 30 }, (_, index) => ({
  id: `BUTTON_WIDGET_${index}`,
  text: `按钮${index}`,
  at: [10 + (index % 3) * 116, 10 + Math.floor(index / 3) * 62] as [x: number, y: number],
  size: [104, 40] as [width: number, height: number],
}))
