/** The sample works in the order in which they are offered. `file` lies beside this list. */
export const samples = [
  { file: 'cat.json', title: '团子', about: '养一只猫，写它的日记' },
  { file: 'counter.json', title: '计数器', about: '按一下，数字加一' },
]
