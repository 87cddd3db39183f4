/** The sample works in the order in which they are offered. `file` lies beside this list. */
export const samples = [
  { file: 'cat.json', title: '团子', about: '养一只猫，看看它的日记' },
  { file: 'breathing.json', title: '深呼吸', about: '跟着圆圈，歇一会儿' },
  { file: 'littleFish.json', title: '小鱼长大', about: '手指带路，吃成海里最大的鱼' },
  { file: 'kaleidoscope.json', title: '万花镜', about: '随手一划，开出一朵花' },
  { file: 'quiz.json', title: '星空问答', about: '四道题，离星星近一点' },
  { file: 'teaShop.json', title: '半糖茶铺', about: '调一杯奶茶，写上名字' },
  { file: 'calculator.json', title: '计算器', about: '算到最后一位都对' },
  { file: 'settings.json', title: '设置', about: '关掉再打开，还是你喜欢的样子' },
  { file: 'bee.json', title: '采蜜去', about: '倾斜手机，带蜜蜂找花' },
  { file: 'campfire.json', title: '篝火旁', about: '和朋友坐在一起，说说话，添添柴' },
  { file: 'classmates.json', title: '三年二班', about: '老同学的通讯录，一个都不少' },
  { file: 'phoneBook.json', title: '外婆的电话本', about: '点一点头像，电话就通了' },
  { file: 'photoDiary.json', title: '拍立得日记', about: '拍一张，写一句，慢慢往回翻' },
  { file: 'todo.json', title: '今天的小事', about: '做完一件，花就长高一点' },
  { file: 'visitingCard.json', title: '我的名片', about: '扫一扫，就认识了' },
  { file: 'guestBook.json', title: '松果小屋', about: '在山里的留言簿上写一句' },
  { file: 'wheel.json', title: '今天吃什么', about: '转一转，让转盘说了算' },
]

/** Those whose programs are made of blocks: their projects lie in `projects/` and can be changed. */
export const blockSamples = samples.filter(({ file }) =>
  ['breathing.json', 'wheel.json'].includes(file),
)
