// A cat that likes to be fed, stroked and played with, and keeps a diary.
import {
  callProcedure,
  compare,
  decrease,
  hide,
  increase,
  join,
  openScreen,
  print,
  procedure,
  setText,
  show,
  variable,
  waitSeconds,
  when,
  whenPressed,
  whenScreenOpens,
  whenWidget,
  type Block,
} from '../blocks.ts'
import { button, iconButton, pictureButton, text } from '../widgets.ts'
import { packWork } from '../work.ts'
import { icons, pictures } from './pictures.ts'

const INK = '#4A3428FF'
/**
 * Compared with GTE, so the tenth reaction already reaches it. The diary uses the same number for
 * its feeling line, so the party and the happier sentence change together.
 */
const FRIENDS_AFTER = 10

/**
 * Four separate widgets stand for one cat. The ids are kept together because showOnly walks over
 * them to hide the rest, and home gives each one a press handler.
 */
const faces = {
  idle: 'NEW_BUTTON_WIDGET_idle',
  happy: 'NEW_BUTTON_WIDGET_happy',
  eating: 'NEW_BUTTON_WIDGET_eating',
  playing: 'NEW_BUTTON_WIDGET_playing',
}

/**
 * All faces share one position and size, so showing one and hiding the others looks like a single
 * cat changing its expression. Hidden is the default; home passes false for the idle face alone,
 * which leaves one face visible at the start.
 */
const face = (id: string, title: string, picture: string, hidden = true) =>
  pictureButton(id, { title: `团子（${title}）`, at: [50, 240], size: [260, 220], picture, hidden })

/**
 * x is the left edge of a box 100 wide, chosen to centre the words under a button 56 wide. The
 * feed button starts at 52 and has its middle at 80, and so does its label: 30 + 50.
 */
const label = (id: string, title: string, x: number) =>
  text(id, {
    title,
    at: [x, 556],
    size: [100, 40],
    content: title,
    color: INK,
    fontSize: 14,
    textAlign: 'center',
  })

/**
 * Gives a list of blocks to spread into a procedure: one hide for each other face, then the show.
 * It needs no knowledge of the face shown before, so it works from whatever state the quick
 * presses left.
 */
const showOnly = (faceId: string): Block[] => [
  ...Object.values(faces)
    .filter((id) => id !== faceId)
    .map(hide),
  show(faceId),
]

/** After several quick presses only the last one brings the idle face back. */
const react = (name: string, faceId: string, words: string, counter: string) =>
  procedure(
    name,
    increase(counter),
    increase('VARIABLE_亲密度'),
    increase('VARIABLE_忙着'),
    ...showOnly(faceId),
    setText('TEXT_WIDGET_words', words),
    callProcedure('更新亲密度'),
    waitSeconds(1.5),
    decrease('VARIABLE_忙着'),
    when(compare(variable('VARIABLE_忙着'), 'EQ', 0), [
      ...showOnly(faces.idle),
      setText('TEXT_WIDGET_words', '喵？'),
      when(compare(variable('VARIABLE_亲密度'), 'GTE', FRIENDS_AFTER), [callProcedure('庆祝')]),
    ]),
  )

/**
 * Each button runs its own react procedure, and pressing the cat counts as a stroke whichever face
 * is visible, which is why the handler is repeated for all four ids. The closeness text starts as
 * 0 by hand because 更新亲密度 first runs with a reaction. 庆祝 is called only once the idle face is
 * back, so a tenth press in the middle of quick pressing opens the party after the last wait, not
 * at once. The flag 庆祝过 is raised before the screen opens and keeps later reactions from opening
 * it again.
 */
const home = {
  id: 'SCREEN_home',
  title: '团子的家',
  backgroundColor: '#D3E9DEFF',
  backgroundImage: '房间.svg',
  widgets: [
    text('TEXT_WIDGET_name', {
      title: '名字',
      at: [18, 22],
      size: [200, 48],
      content: '团子',
      color: INK,
      fontSize: 28,
    }),
    text('TEXT_WIDGET_closeness', {
      title: '亲密度',
      at: [18, 62],
      size: [200, 40],
      content: '亲密度 0',
      color: '#6B8578FF',
      fontSize: 15,
    }),
    iconButton('BUTTON_WIDGET_diary', {
      title: '日记',
      at: [300, 28],
      size: [40, 40],
      sizeType: 'SMALL',
      color: '#6FB7A0FF',
      iconId: 'ICON_diary',
    }),
    pictureButton('NEW_BUTTON_WIDGET_bubble', {
      title: '气泡',
      at: [60, 146],
      size: [240, 84],
      picture: '气泡.svg',
    }),
    text('TEXT_WIDGET_words', {
      title: '团子说',
      at: [70, 154],
      size: [220, 54],
      content: '喵？',
      color: INK,
      fontSize: 18,
      textAlign: 'center',
    }),
    face(faces.idle, '发呆', '发呆.svg', false),
    face(faces.happy, '开心', '开心.svg'),
    face(faces.eating, '吃鱼', '吃鱼.svg'),
    face(faces.playing, '玩耍', '玩耍.svg'),
    iconButton('BUTTON_WIDGET_feed', {
      title: '喂小鱼',
      at: [52, 500],
      size: [56, 56],
      color: '#5FA3CBFF',
      iconId: 'ICON_fish',
    }),
    iconButton('BUTTON_WIDGET_stroke', {
      title: '摸摸头',
      at: [152, 500],
      size: [56, 56],
      color: '#F0887AFF',
      iconId: 'ICON_paw',
    }),
    iconButton('BUTTON_WIDGET_play', {
      title: '逗一逗',
      at: [252, 500],
      size: [56, 56],
      color: '#8E7CC3FF',
      iconId: 'ICON_feather',
    }),
    label('TEXT_WIDGET_feed', '喂小鱼', 30),
    label('TEXT_WIDGET_stroke', '摸摸头', 130),
    label('TEXT_WIDGET_play', '逗一逗', 230),
  ],
  procedures: [
    react('喂小鱼', faces.eating, '啊呜，小鱼干！', 'VARIABLE_吃鱼'),
    react('摸摸头', faces.happy, '呼噜呼噜……', 'VARIABLE_摸头'),
    react('逗一逗', faces.playing, '那是什么！', 'VARIABLE_玩耍'),
    procedure(
      '更新亲密度',
      setText('TEXT_WIDGET_closeness', join('亲密度 ', variable('VARIABLE_亲密度'))),
    ),
    procedure(
      '庆祝',
      when(compare(variable('VARIABLE_庆祝过'), 'EQ', 0), [
        increase('VARIABLE_庆祝过'),
        openScreen('SCREEN_party'),
      ]),
    ),
  ],
  events: [
    whenPressed('BUTTON_WIDGET_feed', callProcedure('喂小鱼')),
    whenPressed('BUTTON_WIDGET_stroke', callProcedure('摸摸头')),
    whenPressed('BUTTON_WIDGET_play', callProcedure('逗一逗')),
    ...Object.values(faces).map((id) =>
      whenWidget('NEW_BUTTON_WIDGET', 'onButtonPressPress', id, callProcedure('摸摸头')),
    ),
    whenPressed('BUTTON_WIDGET_diary', openScreen('SCREEN_diary')),
  ],
}

/**
 * Has no content of its own; the diary's opening event writes it. With 44 of height, a line at y
 * 150 ends at 194, just below the rule drawn at 190 in the diary page. The step of 50 between
 * lines must stay equal to the step between those rules.
 */
const diaryLine = (id: string, title: string, y: number) =>
  text(id, {
    title,
    at: [56, y],
    size: [290, 44],
    color: INK,
    fontSize: 18,
    justifyContent: 'flex-end',
  })

/**
 * The four lines are written anew at each opening, so they show the counters as they are at that
 * moment. Nothing here changes a counter. The feeling has a text in both branches, otherwise it
 * would stay empty below the threshold.
 */
const diary = {
  id: 'SCREEN_diary',
  title: '团子的日记',
  backgroundColor: '#F8EBCFFF',
  backgroundImage: '日记本.svg',
  widgets: [
    text('TEXT_WIDGET_diaryTitle', {
      title: '标题',
      at: [56, 62],
      size: [260, 52],
      content: '团子的日记',
      color: INK,
      fontSize: 28,
    }),
    diaryLine('TEXT_WIDGET_fishLine', '小鱼', 150),
    diaryLine('TEXT_WIDGET_strokeLine', '摸头', 200),
    diaryLine('TEXT_WIDGET_gameLine', '玩耍', 250),
    diaryLine('TEXT_WIDGET_feeling', '心情', 300),
    pictureButton('NEW_BUTTON_WIDGET_asleep', {
      title: '睡着的团子',
      at: [96, 370],
      size: [200, 170],
      picture: '睡觉.svg',
    }),
    button('NEW_BUTTON_WIDGET_close', {
      title: '合上日记',
      at: [106, 568],
      size: [180, 44],
      text: '合上日记',
      textColor: '#FFFFFFFF',
      maxFontSize: 17,
      iconVisible: true,
      iconId: 'ICON_diary',
      iconColor: '#FFFFFFFF',
      templateMode: 'CIRCLE_FILL',
      backgroundColor: '#6FB7A0FF',
    }),
  ],
  events: [
    whenScreenOpens(
      setText('TEXT_WIDGET_fishLine', join('吃了 ', variable('VARIABLE_吃鱼'), ' 条小鱼')),
      setText('TEXT_WIDGET_strokeLine', join('被摸了 ', variable('VARIABLE_摸头'), ' 次头')),
      setText('TEXT_WIDGET_gameLine', join('玩了 ', variable('VARIABLE_玩耍'), ' 次羽毛')),
      when(
        compare(variable('VARIABLE_亲密度'), 'GTE', FRIENDS_AFTER),
        [setText('TEXT_WIDGET_feeling', '今天是最好的一天')],
        [setText('TEXT_WIDGET_feeling', '还想再玩一会儿')],
      ),
      print('团子今天的亲密度是', variable('VARIABLE_亲密度')),
    ),
    whenWidget(
      'NEW_BUTTON_WIDGET',
      'onButtonPressPress',
      'NEW_BUTTON_WIDGET_close',
      openScreen('SCREEN_home'),
    ),
  ],
}

/**
 * Reached through 庆祝 alone. The button leads back home without resetting anything, so the
 * closeness goes on rising from where it was.
 */
const party = {
  id: 'SCREEN_party',
  title: '好朋友',
  backgroundColor: '#FFE3D3FF',
  backgroundImage: '庆祝.svg',
  widgets: [
    text('TEXT_WIDGET_friends', {
      title: '好朋友',
      at: [30, 120],
      size: [300, 56],
      content: '你们是好朋友了',
      color: INK,
      fontSize: 30,
      textAlign: 'center',
    }),
    text('TEXT_WIDGET_thanks', {
      title: '谢谢',
      at: [30, 172],
      size: [300, 40],
      content: '团子决定以后睡在你的枕头边',
      color: '#94705EFF',
      fontSize: 16,
      textAlign: 'center',
    }),
    pictureButton('NEW_BUTTON_WIDGET_friend', {
      title: '团子',
      at: [40, 240],
      size: [280, 240],
      picture: '开心.svg',
    }),
    button('NEW_BUTTON_WIDGET_on', {
      title: '继续玩',
      at: [90, 520],
      size: [180, 48],
      text: '继续玩',
      textColor: '#FFFFFFFF',
      maxFontSize: 18,
      iconVisible: true,
      iconId: 'ICON_paw',
      iconColor: '#FFFFFFFF',
      templateMode: 'CIRCLE_FILL',
      backgroundColor: '#F0887AFF',
    }),
  ],
  events: [
    whenWidget(
      'NEW_BUTTON_WIDGET',
      'onButtonPressPress',
      'NEW_BUTTON_WIDGET_on',
      openScreen('SCREEN_home'),
    ),
  ],
}

/**
 * The variables are shared by the three screens, and their keys must match the names in the blocks
 * letter by letter. 忙着 counts the reactions still waiting for their 1.5 seconds. With presses at 0
 * and 0.5 seconds it goes 1, 2, then back to 1 at 1.5, where the face stays, and to 0 at 2.0,
 * where the idle face returns. It has to start at 0 for that test to work.
 */
export const cat = packWork({
  id: '1001',
  screens: [home, diary, party],
  variables: {
    VARIABLE_亲密度: 0,
    VARIABLE_吃鱼: 0,
    VARIABLE_摸头: 0,
    VARIABLE_玩耍: 0,
    VARIABLE_忙着: 0,
    VARIABLE_庆祝过: 0,
  },
  pictures,
  icons,
})
