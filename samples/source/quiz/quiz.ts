// Four questions about planets and moon, read aloud on request. Each answer gets its sound and a word, and
// the score a fanfare.
import {
  awaited,
  callMethod,
  compare,
  disableOption,
  hide,
  increase,
  join,
  markOption,
  openScreen,
  playSound,
  setProperty,
  setText,
  setVariable,
  show,
  statement,
  stopSound,
  value,
  variable,
  waitSeconds,
  when,
  whenChosen,
  whenScreenOpens,
  whenWidget,
  type Block,
} from '../blocks.ts'
import { tones } from '../sounds.ts'
import { audio, button, card, checkbox, picture, pictureButton, radio, text } from '../widgets.ts'
import { packWork } from '../work.ts'
import { pictures } from './pictures.ts'

/**
 * Widget colours are written with eight digits, the last two being the opacity.
 */
const INK = '#2B2F5BFF'
const VIOLET = '#6C7BFFFF'
/**
 * Counts the questions answered correctly. The start button sets it to 0, judge raises it, and the
 * score screen reads it.
 */
const SCORE = 'VARIABLE_得分'
/**
 * Is 0 until the first tap on a question with one answer; each such screen sets it back when it
 * opens. Questions with several answers don't use it.
 */
const ANSWERED = 'VARIABLE_答过了'
/**
 * The sound ids are shared: the start screen declares the audio widgets, and the other screens
 * play them.
 */
const RIGHT = 'AUDIO_WIDGET_right'
const WRONG = 'AUDIO_WIDGET_wrong'
const STAR = 'AUDIO_WIDGET_star'
const FANFARE = 'AUDIO_WIDGET_fanfare'

/**
 * The key becomes part of the ids of the screen and its widgets, so two questions must not share
 * one.
 */
interface Question {
  key: string
  question: string
  picture: string
  options: string[]
  /** Positions from 1. With several of them the user ticks boxes. */
  right: number[]
  fact: string
}

/**
 * The order here is the order of play. The length sets the number in the corner and the count of
 * stars, and remarks needs one entry more than there are questions.
 */
const questions: Question[] = [
  {
    key: 'biggest',
    question: '太阳系里最大的行星是哪颗？',
    picture: '木星.svg',
    options: ['地球', '土星', '木星', '海王星'],
    right: [3],
    fact: '木星装得下一千三百个地球。',
  },
  {
    key: 'lying',
    question: '哪颗行星躺着转圈？',
    picture: '天王星.svg',
    options: ['天王星', '金星', '水星', '火星'],
    right: [1],
    fact: '天王星像个球，沿着轨道滚。',
  },
  {
    key: 'smaller',
    question: '哪些行星比地球小？',
    picture: '行星一家.svg',
    options: ['水星', '木星', '金星', '火星'],
    right: [1, 3, 4],
    fact: '水星、金星和火星都比地球小。',
  },
  {
    key: 'moonlight',
    question: '月亮为什么会发光？',
    picture: '月亮.svg',
    options: ['它在燃烧', '它反射太阳光', '云把它擦亮了'],
    right: [2],
    fact: '亮的是照在它身上的阳光。',
  },
]

const sky = { backgroundColor: '#30357AFF', backgroundImage: '星空.svg' }

/**
 * Content serves both as the label and as the widget's title. Buttons that appear later start out
 * hidden and are shown by a block.
 */
const wideButton = (id: string, content: string, y: number, hidden = false) =>
  button(id, {
    title: content,
    at: [40, y],
    size: [280, 48],
    text: content,
    textColor: '#FFFFFFFF',
    maxFontSize: 18,
    templateMode: 'CIRCLE_FILL',
    backgroundColor: VIOLET,
    hidden,
  })

const panel = (id: string, y: number, height: number) =>
  card(id, { title: '卡片', at: [16, y], size: [328, height], borderRadius: 24 })

const whenButtonPressed = (id: string, ...body: Block[]) =>
  whenWidget('NEW_BUTTON_WIDGET', 'onButtonPressPress', id, ...body)

/** Goes on when all is said. */
const speak = (words: string) =>
  awaited('text2speech_speak_and_wait', 'text2speechSpeakTextAndWait', 'SOUND_WOMAN', words)

/** Also ends what is being said. */
const silence = statement('audio_stop_all', 'AudioPlayer.stop')

/**
 * Builds one question's screen as data: the blocks made here run later, when the screen opens or
 * something is pressed. The part that depends on the kind of question comes from oneAnswer or
 * severalAnswers, which both return widgets, reset blocks and an event.
 */
const questionScreen = (one: Question, index: number) => {
  const { key, question, fact } = one
  const verdictId = `TEXT_WIDGET_${key}_verdict`
  const nextId = `NEW_BUTTON_WIDGET_${key}_next`
  const readId = `NEW_BUTTON_WIDGET_${key}_read`
  // Undefined after the last question, which turns the button's label to the score and its target
  // to SCREEN_score.
  const next = questions[index + 1]
  // Takes the comparison as a block, since the answer is known only when the work runs. Silence
  // has to come first: it stops all audio, and further down it would cut off the sound of the
  // verdict. The fact is shown whether the answer was right or not.
  const judge = (isRight: Block) => [
    silence,
    when(
      isRight,
      [playSound(RIGHT), increase(SCORE), setText(verdictId, `答对了！\n${fact}`)],
      [playSound(WRONG), setText(verdictId, `差一点。\n${fact}`)],
    ),
    show(nextId),
  ]
  // The number of right positions alone decides between radio buttons and boxes to tick.
  const answers = one.right.length > 1 ? severalAnswers(one, judge) : oneAnswer(one, judge)
  // Verdict, next button and answers are reset on opening because a second round comes back to the
  // same screens. The reading button is disabled and changes its picture until speak has finished;
  // as that block waits, the two that restore the button must follow it. The spoken text is the
  // question and then the options with commas between them, closed by a full stop.
  return {
    ...sky,
    id: `SCREEN_${key}`,
    title: `第${index + 1}题`,
    widgets: [
      text(`TEXT_WIDGET_${key}_number`, {
        title: '题号',
        at: [16, 8],
        size: [100, 40],
        content: `${index + 1} / ${questions.length}`,
        color: '#C9CDFFFF',
      }),
      pictureButton(readId, { title: '读题', at: [304, 8], size: [40, 40], picture: '喇叭.svg' }),
      picture(`IMAGE_WIDGET_${key}`, {
        title: '插图',
        at: [60, 44],
        size: [240, 132],
        fileId: one.picture,
      }),
      panel(`IMAGE_WIDGET_${key}_card`, 192, 432),
      text(`TEXT_WIDGET_${key}_question`, {
        title: '题目',
        at: [32, 206],
        size: [296, 48],
        content: question,
        color: INK,
        fontSize: 20,
        textAlign: 'center',
      }),
      text(verdictId, {
        title: '点评',
        at: [32, 484],
        size: [296, 60],
        color: INK,
        textAlign: 'center',
      }),
      wideButton(nextId, next ? '下一题' : '看看得分', 556, true),
      ...answers.widgets,
    ],
    events: [
      whenScreenOpens(setText(verdictId, ''), hide(nextId), ...answers.reset),
      answers.event,
      whenButtonPressed(
        readId,
        setProperty(readId, 'disabled', true),
        callMethod(readId, 'setBackgroundImage', '朗读.svg'),
        speak(`${question}${one.options.join('，')}。`),
        callMethod(readId, 'setBackgroundImage', '喇叭.svg'),
        setProperty(readId, 'disabled', false),
      ),
      whenButtonPressed(nextId, openScreen(next ? `SCREEN_${next.key}` : 'SCREEN_score')),
    ],
  }
}

/**
 * The answer functions supply the condition and judge supplies what follows from it, so both kinds
 * of question react alike.
 */
type Judge = (isRight: Block) => Block[]

/** The first tap counts. */
function oneAnswer({ key, options, right: [right = 1] }: Question, judge: Judge) {
  // Only the first entry of right is used here, or position 1 if the list were empty.
  const id = `RADIO_WIDGET_${key}`
  // Answered is set to 1 before anything else, so a further tap finds the test false and can't
  // score again. The chosen option is marked incorrect first and the right one correct after it;
  // when they are the same, the correct mark comes last, so the order matters. Option positions
  // count from 1, hence index + 1.
  return {
    widgets: [
      radio(id, { title: '选项', at: [40, 268], size: [280, 200], options, color: VIOLET }),
    ],
    reset: [
      setVariable(ANSWERED, 0),
      statement('radio_clear_feedback', 'clearRadioWidgetFeedback', id),
      statement('radio_clear_selected', 'clearRadioWidgetSelected', id),
    ],
    event: whenChosen(id, (chosen) => [
      when(compare(variable(ANSWERED), 'EQ', 0), [
        setVariable(ANSWERED, 1),
        ...options.map((_, index) => disableOption(id, index + 1)),
        markOption(id, chosen, 'incorrect'),
        markOption(id, right, 'correct'),
        ...judge(compare(chosen, 'EQ', right)),
      ]),
    ]),
  }
}

/**
 * The done button stands where the next button will appear, at y 556, and hides itself as its
 * first step. With the boxes disabled too, an answer can't be given twice, so no variable is
 * needed.
 */
function severalAnswers({ key, options, right }: Question, judge: Judge) {
  const id = `CHECKBOX_WIDGET_${key}`
  const doneId = `NEW_BUTTON_WIDGET_${key}_done`
  const setDisabled = (isDisabled: boolean) =>
    statement('checkbox_set_disabled', 'setCheckboxWidgetDisabled', id, isDisabled)
  // The ticked positions are joined into one text and compared with right joined by commas, here
  // 1,3,4. That makes it all or nothing: ticking 1 and 3 alone is wrong. It also means the order
  // of right counts. Feedback marks the right options whether or not they were ticked, and a wrong
  // tick gets no mark.
  const selected = value('checkbox_get_selected', 'getCheckboxWidgetSelectedOptionIndex', id)
  return {
    widgets: [
      checkbox(id, {
        title: '选项',
        at: [40, 272],
        size: [280, 200],
        options,
        color: VIOLET,
        sizeType: 'LARGE',
      }),
      wideButton(doneId, '选好了', 556),
    ],
    reset: [
      statement('checkbox_clear_feedback', 'clearCheckboxWidgetFeedback', id),
      statement('checkbox_clear_selected', 'clearCheckboxWidgetSelected', id),
      setDisabled(false),
      show(doneId),
    ],
    event: whenButtonPressed(
      doneId,
      hide(doneId),
      setDisabled(true),
      ...right.map((position) =>
        statement(
          'checkbox_set_feedback',
          'setCheckboxWidgetOptionFeedback',
          id,
          position,
          'correct',
        ),
      ),
      ...judge(compare(join(selected), 'EQ', right.join(','))),
    ),
  }
}

/**
 * The score goes back to 0 on the press that opens the first question, so playing again, which
 * leads back to this screen, starts from nothing.
 */
const start = {
  ...sky,
  id: 'SCREEN_start',
  title: '开始',
  widgets: [
    picture('IMAGE_WIDGET_saturn', {
      title: '土星',
      at: [20, 110],
      size: [320, 220],
      fileId: '土星.svg',
    }),
    text('TEXT_WIDGET_name', {
      title: '标题',
      at: [30, 350],
      size: [300, 60],
      content: '星空问答',
      color: '#FFFFFFFF',
      fontSize: 36,
      textAlign: 'center',
    }),
    text('TEXT_WIDGET_about', {
      title: '说明',
      at: [30, 408],
      size: [300, 40],
      content: '四道题，离星星近一点',
      color: '#C9CDFFFF',
      textAlign: 'center',
    }),
    wideButton('NEW_BUTTON_WIDGET_start', '出发', 500),
  ],
  invisibleWidgets: [
    audio(RIGHT, '答对了', '叮咚'),
    audio(WRONG, '差一点', '咚'),
    audio(STAR, '星星亮了', '叮'),
    audio(FANFARE, '得分', '号角'),
  ],
  events: [
    whenButtonPressed(
      'NEW_BUTTON_WIDGET_start',
      setVariable(SCORE, 0),
      openScreen(`SCREEN_${questions[0]!.key}`),
    ),
  ],
}

/**
 * With four questions, 3 gives three full stars and one empty. A count above the number of
 * questions would make repeat throw.
 */
const stars = (count: number) => '★'.repeat(count) + '☆'.repeat(questions.length - count)

/**
 * The position is the score it belongs to, from 0 to 4 right answers.
 */
const remarks = [
  '星星等你再来',
  '有了第一颗星',
  '已经飞过月亮了',
  '差一颗就全亮了',
  '整片星空都认识你',
]

/**
 * Everything is blanked on opening, then the blocks run in turn. With a score of 3, the tests
 * against 0, 1 and 2 hold: three stars light up 0.4 seconds apart at rates 100, 112 and 124, and
 * the fourth step is skipped along with its wait. The last chime is stopped before the rate
 * changes and it plays again. The sentence, the remark at position 3 and the fanfare follow; a
 * score of 0 gets its remark but no fanfare.
 */
const score = {
  ...sky,
  id: 'SCREEN_score',
  title: '得分',
  widgets: [
    picture('IMAGE_WIDGET_rocket', {
      title: '火箭',
      at: [60, 70],
      size: [240, 200],
      fileId: '火箭.svg',
    }),
    panel('IMAGE_WIDGET_score_card', 300, 300),
    text('TEXT_WIDGET_stars', {
      title: '星星',
      at: [32, 324],
      size: [296, 60],
      color: '#FFB931FF',
      fontSize: 40,
      textAlign: 'center',
    }),
    text('TEXT_WIDGET_score', {
      title: '得分',
      at: [32, 392],
      size: [296, 48],
      color: INK,
      fontSize: 24,
      textAlign: 'center',
    }),
    text('TEXT_WIDGET_remark', {
      title: '评语',
      at: [32, 440],
      size: [296, 44],
      color: '#7479A8FF',
      textAlign: 'center',
    }),
    wideButton('NEW_BUTTON_WIDGET_again', '再来一次', 524),
  ],
  events: [
    whenScreenOpens(
      setText('TEXT_WIDGET_stars', stars(0)),
      setText('TEXT_WIDGET_score', ''),
      setText('TEXT_WIDGET_remark', ''),
      // The stars light up one after the other, each with a higher sound.
      ...questions.map((_, index) =>
        when(compare(variable(SCORE), 'GT', index), [
          waitSeconds(0.4),
          setText('TEXT_WIDGET_stars', stars(index + 1)),
          stopSound(STAR),
          statement('audio_set_rate', 'audioSetRate', STAR, 100 + index * 12),
          playSound(STAR),
        ]),
      ),
      waitSeconds(0.4),
      setText('TEXT_WIDGET_score', join('答对了 ', variable(SCORE), ' 题')),
      ...remarks.map((remark, count) =>
        when(compare(variable(SCORE), 'EQ', count), [setText('TEXT_WIDGET_remark', remark)]),
      ),
      when(compare(variable(SCORE), 'GT', 0), [playSound(FANFARE)]),
    ),
    whenButtonPressed('NEW_BUTTON_WIDGET_again', openScreen('SCREEN_start')),
  ],
}

/**
 * The names of the sounds are those given to the audio widgets on the start screen. Notes overlap
 * where one starts before the last has ended: in the first sound they begin 0.1 apart and ring for
 * 0.25 or longer. The fanfare climbs through three notes and ends in three together at 0.4.
 */
export const quiz = packWork({
  id: '1003',
  screens: [start, ...questions.map(questionScreen), score],
  variables: { [SCORE]: 0, [ANSWERED]: 0 },
  pictures,
  sounds: {
    叮咚: tones(
      { hertz: 784, at: 0, length: 0.25 },
      { hertz: 1047, at: 0.1, length: 0.25 },
      { hertz: 1319, at: 0.2, length: 0.5 },
    ),
    叮: tones({ hertz: 1047, at: 0, length: 0.35 }),
    号角: tones(
      { hertz: 523, at: 0, length: 0.25 },
      { hertz: 659, at: 0.12, length: 0.25 },
      { hertz: 784, at: 0.24, length: 0.25 },
      ...[659, 784, 1047].map((hertz) => ({ hertz, at: 0.4, length: 0.9 })),
    ),
    咚: tones({ hertz: 262, at: 0, length: 0.2 }, { hertz: 196, at: 0.14, length: 0.35 }),
  },
})
