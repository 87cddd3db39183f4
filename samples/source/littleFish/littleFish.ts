// A little fish follows the finger, eats what is smaller, and grows until it is the biggest in the sea.
import {
  type Block,
  both,
  calculate,
  callProcedure,
  compare,
  decrease,
  either,
  hide,
  increase,
  join,
  openScreen,
  parameter,
  playSound,
  procedure,
  procedureWith,
  randomInteger,
  repeat,
  repeatForever,
  repeatWhile,
  restartTimer,
  secondsSince,
  setText,
  setVariable,
  show,
  startTimer,
  store,
  stored,
  variable,
  vibrate,
  waitSeconds,
  when,
  whenScreenOpens,
  whenWidget,
} from '../blocks.ts'
import { tones } from '../sounds.ts'
import {
  actorX,
  actorY,
  fadeIn,
  fadeOut,
  glideBy,
  hideActor,
  moveTo,
  moveToPointer,
  playAction,
  say,
  scaleBy,
  scaleTo,
  showActor,
  think,
  whenActorPressed,
  whenActorsTouch,
} from '../stageBlocks.ts'
import { actor, audio, button, canvas, card, localDocument, picture, text } from '../widgets.ts'
import { packWork } from '../work.ts'
import { type AnimalName, pictures, swimming } from './pictures.ts'

/**
 * The best score is stored and read under the same id the work is packed with.
 */
const WORK_ID = '1021'
const INK = '#23314AFF'

const CANVAS = 'CANVAS_WIDGET_sea'
const HERO = 'ACTOR_WIDGET_hero'
/**
 * Never shown and without pictures: it is moved to the pointer so that its position can be
 * compared with the hero's.
 */
const FINGER = 'ACTOR_WIDGET_finger'
/**
 * Gives the hints, and opens the album when pressed between games.
 */
const CRAB = 'ACTOR_WIDGET_crab'
const SCORE = 'TEXT_WIDGET_score'
const START = 'NEW_BUTTON_WIDGET_start'
const NOTE = 'IMAGE_WIDGET_note'
const NOTE_TITLE = 'TEXT_WIDGET_title'
const NOTE_TEXT = 'TEXT_WIDGET_words'
/**
 * Holds one field, 最好, which starts at 0 and is overwritten just when a game ends with more
 * points.
 */
const BEST = 'NEW_LOCAL_STORAGE_WIDGET_best'
const EATING = 'AUDIO_WIDGET_eating'
const DIVING = 'AUDIO_WIDGET_diving'
const GROWING = 'AUDIO_WIDGET_growing'
const HURT = 'AUDIO_WIDGET_hurt'

/**
 * 个头 goes from 1 to 4 and is compared with the size of a species. 不怕咬 is 1 while bites don't
 * count. 横着差, 竖着差 and 快慢 carry results between the steps of 跟着手指. 大海醒了 goes to 1 once and isn't
 * set back, so the endless loops are started a single time.
 */
const variables = {
  VARIABLE_分数: 0,
  VARIABLE_生命: 3,
  VARIABLE_个头: 1,
  VARIABLE_正在玩: 0,
  VARIABLE_不怕咬: 0,
  VARIABLE_朝右: 1,
  VARIABLE_横着差: 0,
  VARIABLE_竖着差: 0,
  VARIABLE_快慢: 0,
  VARIABLE_大海醒了: 0,
}

interface Species {
  name: AnimalName
  /** How big the hero has to be to eat one. */
  size: number
  /**
   * Added to the score for each one eaten.
   */
  points: number
  /**
   * How many actors of the kind are made; each crosses the sea in a loop of its own.
   */
  count: number
  /** For a stroke of its tail. */
  seconds: number
}

/**
 * The order is that of the rows in the album. Names end up in the ids of actors and widgets and in
 * variable names, so they must differ from each other.
 */
const species: Species[] = [
  { name: '虾米', size: 1, points: 1, count: 3, seconds: 1.2 },
  { name: '小蓝鱼', size: 1, points: 2, count: 3, seconds: 0.9 },
  { name: '神仙鱼', size: 2, points: 3, count: 2, seconds: 1.4 },
  { name: '石斑鱼', size: 3, points: 5, count: 2, seconds: 1.8 },
  { name: '鲨鱼', size: 4, points: 12, count: 1, seconds: 1.5 },
]

/** From how many points on the hero is how big, in percent, and what it can eat then. */
const growth = [
  { points: 12, percent: 76, food: '神仙鱼' },
  { points: 40, percent: 116, food: '石斑鱼' },
  { points: 100, percent: 165, food: '鲨鱼' },
]

/**
 * Above the last step of growth at 100, so the hero has time to hunt the biggest kind before the
 * game is won.
 */
const WINNING_SCORE = 250

/**
 * Makes 3 + 3 + 2 + 2 + 1 = 11 actors, numbered from 1 within their kind. Each keeps the fields of
 * its species, which the swimming and touching events below read.
 */
const fish = species.flatMap((kind) =>
  Array.from({ length: kind.count }, (_, index) => ({
    ...kind,
    id: `ACTOR_WIDGET_${kind.name}${index + 1}`,
  })),
)
/**
 * They have no size to compare: a touch is a bite however big the hero is.
 */
const jellyfish = [1, 2].map((number) => `ACTOR_WIDGET_水母${number}`)
/**
 * They rise like the jellyfish, but no touch event is tied to them.
 */
const bubbles = [1, 2, 3].map((number) => `ACTOR_WIDGET_泡泡${number}`)
/**
 * The third is shown with more than 2 lives, the second with more than 1, the first with more than
 * 0.
 */
const hearts = [1, 2, 3].map((number) => `TEXT_WIDGET_heart${number}`)
/**
 * Shown and hidden together. The start button is among them, so it is out of reach during a game.
 */
const note = [NOTE, NOTE_TITLE, NOTE_TEXT, START]

/**
 * One counter per species, declared when the work is packed. Starting a game doesn't reset it, so
 * the album counts across games.
 */
const eaten = ({ name }: Species) => `VARIABLE_吃过${name}`

/**
 * Most variables asked about are flags, hence the default of 1.
 */
const is = (name: keyof typeof variables, number = 1) => compare(variable(name), 'EQ', number)

/**
 * The keys 向右 and 向左 are the action names that playAction asks for, so they must match the
 * procedures. Swimmers start hidden unless told otherwise, as the crab is.
 */
const swimmer = (id: string, name: AnimalName, [x, y]: [number, number], hidden = true) =>
  actor(id, {
    title: name,
    at: [x, y],
    hidden,
    actions: { 向右: swimming(name, true), 向左: swimming(name, false) },
  })

/**
 * The part of the distance to cover in this round. With a difference of 100 and 0.05 seconds since
 * the last round, 快慢 is 0.05 × 6 = 0.3 and the hero moves by 30.
 */
const share = (difference: keyof typeof variables) =>
  calculate(variable(difference), 'MULTIPLY', variable('VARIABLE_快慢'))

/** 1 or -1. */
const eitherWay = calculate(calculate(randomInteger(0, 1), 'MULTIPLY', 2), 'MINUS', 1)

/** Out of sight on either side, for the longest of them. */
const FISH_START = 540
/**
 * A crossing goes from −540 to 540 in this many glides of 1080 / 6 = 180 each. At 1.5 seconds a
 * glide, the 鲨鱼 takes 9 seconds.
 */
const STROKES = 6

/** Begins when the app does, and never ends: the sea lives on whatever screen is shown. */
const whenSeaWakes = (...body: Block[]) =>
  whenScreenOpens(when(is('VARIABLE_大海醒了', 0), [repeatForever(...body)]))

/**
 * 方向 arrives as a parameter, so a single random draw decides the starting side, the facing and the
 * way a fish swims. 快慢 is held to 1, or after a slow round the hero would shoot past the finger.
 * In 吃掉 the steps of growth are tried from small to big, and winning is checked last. 被咬 sets 不怕咬
 * before it takes a life, so touches during the blinking cost nothing more; 闪一闪 clears it. 结束 sets
 * 正在玩 to 0 first, which ends following and blinking, and stores a new best before the note reads
 * it.
 */
const procedures = [
  procedureWith(
    '游过去',
    ['鱼', '方向', '秒'],
    moveTo(
      parameter('鱼'),
      calculate(parameter('方向'), 'MULTIPLY', -FISH_START),
      randomInteger(-400, 500),
    ),
    when(
      compare(parameter('方向'), 'EQ', 1),
      [playAction(parameter('鱼'), '向右', 180)],
      [playAction(parameter('鱼'), '向左', 180)],
    ),
    showActor(parameter('鱼')),
    repeat(
      STROKES,
      glideBy(
        parameter('鱼'),
        'X',
        calculate(parameter('方向'), 'MULTIPLY', (2 * FISH_START) / STROKES),
        parameter('秒'),
      ),
    ),
  ),
  procedureWith(
    '浮上来',
    ['东西', '秒'],
    moveTo(parameter('东西'), randomInteger(-320, 320), -740),
    showActor(parameter('东西')),
    repeat(8, glideBy(parameter('东西'), 'Y', 185, parameter('秒'))),
  ),
  procedure(
    '跟着手指',
    moveToPointer(FINGER),
    setVariable('VARIABLE_横着差', calculate(actorX(FINGER), 'MINUS', actorX(HERO))),
    setVariable('VARIABLE_竖着差', calculate(actorY(FINGER), 'MINUS', actorY(HERO))),
    when(both(compare(variable('VARIABLE_横着差'), 'GT', 12), is('VARIABLE_朝右', 0)), [
      setVariable('VARIABLE_朝右', 1),
      playAction(HERO, '向右', 150),
    ]),
    when(both(compare(variable('VARIABLE_横着差'), 'LT', -12), is('VARIABLE_朝右')), [
      setVariable('VARIABLE_朝右', 0),
      playAction(HERO, '向左', 150),
    ]),
    // The longer the last round took, the further it swims: as fast on every phone.
    setVariable('VARIABLE_快慢', calculate(secondsSince('游'), 'MULTIPLY', 6)),
    restartTimer('游'),
    when(compare(variable('VARIABLE_快慢'), 'GT', 1), [setVariable('VARIABLE_快慢', 1)]),
    moveTo(
      HERO,
      calculate(actorX(HERO), 'ADD', share('VARIABLE_横着差')),
      calculate(actorY(HERO), 'ADD', share('VARIABLE_竖着差')),
    ),
  ),
  procedureWith(
    '吃掉',
    ['鱼', '分'],
    hideActor(parameter('鱼')),
    increase('VARIABLE_分数', parameter('分')),
    setText(SCORE, variable('VARIABLE_分数')),
    playSound(EATING),
    say(HERO, '啊呜！', 0.6),
    when(compare(variable('VARIABLE_个头'), 'LT', 4), [scaleBy(HERO, 1.5)]),
    ...growth.map(({ points, percent, food }, index) =>
      when(
        both(is('VARIABLE_个头', index + 1), compare(variable('VARIABLE_分数'), 'GTE', points)),
        [
          setVariable('VARIABLE_个头', index + 2),
          scaleTo(HERO, percent),
          when(compare(variable('VARIABLE_生命'), 'LT', 3), [
            increase('VARIABLE_生命'),
            callProcedure('画爱心'),
          ]),
          say(HERO, '我长大了！', 1.5),
          say(CRAB, `现在${food}也能吃啦`, 3),
          playSound(GROWING),
        ],
      ),
    ),
    callProcedure('比谁都大'),
  ),
  procedure(
    '比谁都大',
    when(both(is('VARIABLE_正在玩'), compare(variable('VARIABLE_分数'), 'GTE', WINNING_SCORE)), [
      playSound(GROWING),
      callProcedure('结束', '海里你最大！'),
    ]),
  ),
  procedure(
    '被咬',
    when(both(is('VARIABLE_正在玩'), is('VARIABLE_不怕咬', 0)), [
      setVariable('VARIABLE_不怕咬', 1),
      decrease('VARIABLE_生命'),
      callProcedure('画爱心'),
      playSound(HURT),
      vibrate(0.2),
      when(
        is('VARIABLE_生命', 0),
        [callProcedure('结束', join('吃到 ', variable('VARIABLE_分数'), ' 分'))],
        [say(HERO, '好痛！', 1), callProcedure('闪一闪')],
      ),
    ]),
  ),
  procedure(
    '闪一闪',
    // Once the game is over, a fade would bring it back.
    repeat(
      6,
      when(is('VARIABLE_正在玩'), [fadeOut(HERO, 0.15)]),
      when(is('VARIABLE_正在玩'), [fadeIn(HERO, 0.15)]),
    ),
    setVariable('VARIABLE_不怕咬', 0),
  ),
  procedure(
    '画爱心',
    ...hearts.map((heart, index) =>
      when(compare(variable('VARIABLE_生命'), 'GT', index), [show(heart)], [hide(heart)]),
    ),
  ),
  procedureWith(
    '结束',
    ['标题'],
    setVariable('VARIABLE_正在玩', 0),
    hideActor(HERO),
    say(HERO, '', 0),
    when(compare(variable('VARIABLE_分数'), 'GT', stored(WORK_ID, BEST, '最好')), [
      store(WORK_ID, BEST, '最好', variable('VARIABLE_分数')),
    ]),
    setText(NOTE_TITLE, parameter('标题')),
    setText(NOTE_TEXT, join('最好的一次：', stored(WORK_ID, BEST, '最好'), ' 分')),
    ...note.map(show),
    say(CRAB, '点我，看看你吃过谁', 4),
  ),
]

/**
 * The wait is up to 2.5 seconds for size 1 and up to 10 for size 4, and is drawn anew each time
 * round. During a game a 鲨鱼 of size 4 comes once the hero has reached 3; between games all of them
 * swim. The handler that sets 大海醒了 stands last: set earlier, the flag would keep the loops from
 * starting. Coming back from the album opens this screen again, and then the flag prevents a
 * second set of loops.
 */
const swims = [
  ...fish.map(({ id, size, seconds }) =>
    whenSeaWakes(
      waitSeconds(calculate(randomInteger(2, 25 * size), 'DIVIDE', 10)),
      // The biggest stay away until the hero is nearly a match for them.
      when(either(is('VARIABLE_正在玩', 0), compare(variable('VARIABLE_个头'), 'GTE', size - 1)), [
        callProcedure('游过去', id, eitherWay, seconds),
      ]),
    ),
  ),
  ...jellyfish.map((id) =>
    whenSeaWakes(waitSeconds(randomInteger(3, 14)), callProcedure('浮上来', id, 1.1)),
  ),
  ...bubbles.map((id) =>
    whenSeaWakes(waitSeconds(randomInteger(0, 3)), callProcedure('浮上来', id, 0.6)),
  ),
  whenScreenOpens(
    setVariable('VARIABLE_大海醒了', 1),
    when(is('VARIABLE_正在玩', 0), [say(CRAB, '点我，看看你吃过谁', 4)]),
  ),
]

/**
 * Everything left from the last game is reset before the hero appears. 不怕咬 starts at 1, so a fish
 * already at the middle can't bite at once. The timer is restarted right before the loop, or the
 * first round would count the time since the last game. The loop comes last because it holds this
 * handler until 正在玩 is 0.
 */
const play = [
  playSound(DIVING),
  ...note.map(hide),
  setVariable('VARIABLE_正在玩', 1),
  setVariable('VARIABLE_不怕咬', 1),
  setVariable('VARIABLE_分数', 0),
  setVariable('VARIABLE_生命', 3),
  setVariable('VARIABLE_个头', 1),
  setVariable('VARIABLE_朝右', 1),
  callProcedure('画爱心'),
  setText(SCORE, 0),
  scaleTo(HERO, 48),
  moveTo(HERO, 0, 0),
  playAction(HERO, '向右', 150),
  showActor(HERO),
  say(HERO, '手指到哪里，我就游到哪里', 3),
  startTimer('游'),
  restartTimer('游'),
  repeatWhile(is('VARIABLE_正在玩'), callProcedure('跟着手指')),
]

/**
 * Start has two handlers, since the first is busy with the game loop: the second blinks six times
 * for 0.3 seconds and then makes the hero vulnerable. On touching a fish, the hero eats it if 个头
 * is at least its size and is bitten otherwise; at 2 it can eat a 神仙鱼, while a 石斑鱼 hurts. Eating
 * checks 正在玩 here, whereas 被咬 checks it itself, so touches between games change nothing. The
 * counter for the album is raised here, as 吃掉 gets just the actor and its points.
 */
const sea = {
  id: 'SCREEN_sea',
  title: '大海',
  backgroundColor: '#14577FFF',
  widgets: [
    ...canvas(CANVAS, {
      title: '大海',
      at: [0, 0],
      size: [360, 640],
      backgroundImage: '大海.svg',
      children: [
        ...bubbles.map((id) =>
          actor(id, {
            title: '泡泡',
            at: [0, -740],
            hidden: true,
            actions: { 泡泡: ['泡泡.svg'] },
          }),
        ),
        ...fish.map(({ id, name }) => swimmer(id, name, [-FISH_START, 0])),
        ...jellyfish.map((id) => swimmer(id, '水母', [0, -740])),
        swimmer(CRAB, '螃蟹', [250, -560], false),
        swimmer(HERO, '小橙', [0, 0]),
        actor(FINGER, { title: '手指', at: [0, 0], hidden: true, actions: {} }),
      ],
    }),
    text(SCORE, {
      title: '分数',
      at: [20, 20],
      size: [160, 52],
      content: '0',
      color: '#FFFFFFFF',
      fontSize: 36,
    }),
    ...hearts.map((id, index) =>
      text(id, {
        title: '爱心',
        at: [232 + 36 * index, 24],
        size: [40, 44],
        content: '♥',
        color: '#FF6B6BFF',
        fontSize: 30,
        textAlign: 'center',
      }),
    ),
    card(NOTE, { title: '纸条', at: [36, 196], size: [288, 214], borderRadius: 26 }),
    text(NOTE_TITLE, {
      title: '标题',
      at: [56, 214],
      size: [248, 48],
      content: '小鱼长大',
      color: INK,
      fontSize: 26,
      textAlign: 'center',
    }),
    text(NOTE_TEXT, {
      title: '说明',
      at: [56, 262],
      size: [248, 56],
      content: '吃比你小的，躲开比你大的。\n水母谁都别碰！',
      color: '#6A7B92FF',
      fontSize: 16,
      textAlign: 'center',
    }),
    button(START, {
      title: '开始',
      at: [100, 336],
      size: [160, 48],
      text: '下水',
      textColor: '#FFFFFFFF',
      maxFontSize: 18,
      templateMode: 'CIRCLE_FILL',
      backgroundColor: '#F2762EFF',
    }),
  ],
  invisibleWidgets: [
    localDocument(BEST, '最好成绩', { 最好: 0 }),
    audio(DIVING, '下水', '下水'),
    audio(EATING, '啊呜', '啊呜'),
    audio(GROWING, '长大', '长大'),
    audio(HURT, '好痛', '好痛'),
  ],
  procedures,
  events: [
    whenWidget('NEW_BUTTON_WIDGET', 'onButtonPressPress', START, ...play),
    // Time to find one's way, before the first bite hurts.
    whenWidget('NEW_BUTTON_WIDGET', 'onButtonPressPress', START, callProcedure('闪一闪')),
    ...fish.map((kind) =>
      whenActorsTouch(
        HERO,
        kind.id,
        when(
          compare(variable('VARIABLE_个头'), 'GTE', kind.size),
          [
            when(is('VARIABLE_正在玩'), [
              increase(eaten(kind)),
              callProcedure('吃掉', kind.id, kind.points),
            ]),
          ],
          [callProcedure('被咬')],
        ),
      ),
    ),
    ...jellyfish.map((id) => whenActorsTouch(HERO, id, callProcedure('被咬'))),
    whenActorPressed(
      CRAB,
      when(is('VARIABLE_正在玩'), [think(CRAB, '专心，专心！', 1.5)], [openScreen('SCREEN_album')]),
    ),
    ...swims,
  ],
}

/**
 * Rows are 84 apart, so the fifth starts at 120 + 84 × 4 = 456 and ends at 528, above the button
 * at 560; a sixth would run into it. The labels have no text of their own and are filled on each
 * opening, so the counts are fresh after every game. The picture is the first frame of the animal
 * swimming to the right.
 */
const album = {
  id: 'SCREEN_album',
  title: '图鉴',
  backgroundImage: '图鉴.svg',
  widgets: [
    text('TEXT_WIDGET_albumTitle', {
      title: '标题',
      at: [24, 24],
      size: [260, 48],
      content: '小橙吃过谁',
      color: '#FFFFFFFF',
      fontSize: 26,
    }),
    ...species.flatMap((kind, index) => [
      picture(`IMAGE_WIDGET_${kind.name}`, {
        title: kind.name,
        at: [28, 120 + 84 * index],
        size: [110, 72],
        fileId: swimming(kind.name, true)[0],
      }),
      text(`TEXT_WIDGET_${kind.name}`, {
        title: kind.name,
        at: [160, 134 + 84 * index],
        size: [180, 44],
        color: INK,
        fontSize: 20,
      }),
    ]),
    button('NEW_BUTTON_WIDGET_back', {
      title: '回大海',
      at: [90, 560],
      size: [180, 48],
      text: '回大海',
      textColor: '#FFFFFFFF',
      maxFontSize: 18,
      templateMode: 'CIRCLE_FILL',
      backgroundColor: '#2FA3C7FF',
    }),
  ],
  events: [
    whenScreenOpens(
      ...species.map((kind) =>
        setText(`TEXT_WIDGET_${kind.name}`, join(`${kind.name}  × `, variable(eaten(kind)))),
      ),
    ),
    whenWidget(
      'NEW_BUTTON_WIDGET',
      'onButtonPressPress',
      'NEW_BUTTON_WIDGET_back',
      openScreen('SCREEN_sea'),
    ),
  ],
}

/**
 * The counters of eaten species are added here, made from the same list as the album, so a new
 * species gets its own at 0. The keys of sounds are the names the audio widgets refer to. In 长大
 * the notes start 0.09 apart but last 0.3, so they ring into each other as a rising chord; 好痛
 * falls from 196 to 147 instead.
 */
export const littleFish = packWork({
  id: WORK_ID,
  variables: { ...variables, ...Object.fromEntries(species.map((kind) => [eaten(kind), 0])) },
  pictures,
  sounds: {
    下水: tones(
      { hertz: 300, at: 0, length: 0.3, purity: 0.3 },
      ...[700, 900, 1150].map((hertz, index) => ({ hertz, at: 0.12 + index * 0.07, length: 0.1 })),
    ),
    啊呜: tones({ hertz: 520, at: 0, length: 0.09 }, { hertz: 780, at: 0.06, length: 0.14 }),
    长大: tones(
      ...[523, 659, 784, 1047].map((hertz, index) => ({ hertz, at: index * 0.09, length: 0.3 })),
    ),
    好痛: tones({ hertz: 196, at: 0, length: 0.2 }, { hertz: 147, at: 0.12, length: 0.35 }),
  },
  screens: [sea, album],
})
