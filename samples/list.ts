/** The sample works in the order in which they are offered. `file` lies beside this list. */
export const samples = [
  { file: 'cat.json', title: '团子', about: '养一只猫，看看它的日记' },
  { file: 'breathing.json', title: '深呼吸', about: '跟着圆圈，歇一会儿' },
]
