// Writes programs in the form that the editor gives them: each function is a block of the editor.
// A block's text depends on the screen that holds it, so it's written when the screen is packed.

export interface Place {
  screenId: string
  newBlockId: () => string
}

export type Block = (place: Place) => string
export type Input = Block | string | number | boolean

const written = (input: Input, place: Place) =>
  typeof input === 'function' ? input(place) : JSON.stringify(input)

const call = (operation: string, inputs: Input[], place: Place) =>
  `Tovi.${operation}(${inputs.map((input) => written(input, place)).join(', ')})`

const comment = (blockId: string, blockType: string) =>
  `/* blockId=${blockId};blockType=${blockType} */ `

const indented = (blocks: Block[], place: Place) =>
  blocks
    .map((block) => block(place))
    .join('')
    .replace(/^(?=.)/gm, '  ')

/** A block that gives what the operation answers. */
export const value =
  (blockType: string, operation: string, ...inputs: Input[]): Block =>
  (place) =>
    comment(place.newBlockId(), blockType) + call(operation, inputs, place)

/** A block that calls the operation and names itself in whatever the operation reports. */
export const statement =
  (blockType: string, operation: string, ...inputs: Input[]): Block =>
  (place) => {
    const blockId = place.newBlockId()
    const context = JSON.stringify({ blockId, blockType, screenId: place.screenId })
    const code = `${call(operation, inputs, place)};\n`
    return `${comment(blockId, blockType)}await Tovi.withContextAsync(async ()=> {  ${code} }, ${context}); \n`
  }

/** Some blocks do without the context. */
const bareStatement =
  (blockType: string, operation: string, ...inputs: Input[]): Block =>
  (place) =>
    `${comment(place.newBlockId(), blockType)}${call(operation, inputs, place)};\n`

// Events

const plannedEvent =
  (blockType: string, operation: string, id: Input, body: Block[]): Block =>
  (place) =>
    `${comment(place.newBlockId(), blockType)}Tovi.${operation}(${written(id, place)},  asyncScheduler.plan(async function() {\n${indented(body, place)}}));\n`

export const whenScreenOpens =
  (...body: Block[]): Block =>
  (place) =>
    plannedEvent('screen_on_open', 'onScreenOpen', place.screenId, body)(place)

export const whenPressed = (buttonId: string, ...body: Block[]) =>
  plannedEvent('button_on_press', 'onButtonPress', buttonId, body)

/** An event of the widget types that a descriptor describes. */
export const whenWidget =
  (widgetType: string, event: string, id: string, ...body: Block[]): Block =>
  (place) => {
    const names = [widgetType, event, id].map((name) => JSON.stringify(name)).join(', ')
    return `${comment(place.newBlockId(), 'widget_event')}Tovi.onWidgetEvent(${names},  async function() {\n${indented(body, place)}});\n`
  }

// Variables

export const variable = (id: string) => value('variables_get', 'getVariableValue', id)

export const setVariable = (id: string, to: Input) =>
  bareStatement('variables_set', 'setVariableValue', id, to)

export const increase = (id: string, by: Input = 1) =>
  bareStatement('variables_change', 'increaseVariable', id, by)

export const decrease = (id: string, by: Input = 1) =>
  bareStatement('variables_change', 'decreaseVariable', id, by)

// Control

export const when =
  (condition: Block, then: Block[], otherwise?: Block[]): Block =>
  (place) => {
    const rest = otherwise ? ` else {\n${indented(otherwise, place)}}` : ''
    return `if (${condition(place)}) {\n${indented(then, place)}}${rest}\n`
  }

export const waitSeconds =
  (seconds: Input): Block =>
  (place) =>
    `${comment(place.newBlockId(), 'sleep')}await AsyncScheduler.sleep(${written(seconds, place)} * 1000);\n`

export const print =
  (...values: Input[]): Block =>
  (place) => {
    const blockId = place.newBlockId()
    const code = call('consoleLog', [place.screenId, blockId, ...values], place)
    return `${comment(blockId, 'new_console_log')}${code};\n`
  }

export const openScreen = (screenId: string) =>
  statement('new_screen_navigate_to', 'navigateToScreen', screenId)

// Procedures

const functionName = (name: string, screenId: string) =>
  `$${screenId.replaceAll('-', '$')}_${encodeURI(name).replaceAll('%', '$')}`

export const procedure =
  (name: string, ...body: Block[]): Block =>
  (place) =>
    `${comment(place.newBlockId(), 'procedures_2_defnoreturn')}async function ${functionName(name, place.screenId)}() {\n${indented(body, place)}}\n`

export const callProcedure =
  (name: string): Block =>
  (place) => {
    const blockId = place.newBlockId()
    const blockType = 'procedures_2_callnoreturn'
    const { screenId } = place
    const called = functionName(name, screenId)
    const code = `(await Tovi.tryExecute(${called}, ${JSON.stringify({ functionName: called, screenId })}))`
    const context = JSON.stringify({ blockId, blockType, screenId })
    return `${comment(blockId, blockType)}await Tovi.withContextAsync(async ()=> { return ${code} }, ${context}) ;\n`
  }

// Values

export const join = (...inputs: Input[]) => value('text_join', 'concatStrings', ...inputs)

export const compare = (
  left: Input,
  operator: 'EQ' | 'NEQ' | 'LT' | 'LTE' | 'GT' | 'GTE',
  right: Input,
) => value('math_compare', 'compareNumbers', operator, left, right)

// Widgets

export const setText = (textId: string, to: Input) =>
  statement('text_set_content', 'setTextWidgetContent', textId, to)

export const show = (widgetId: string) =>
  statement('widget_method', 'setWidgetVisible', widgetId, true)

export const hide = (widgetId: string) =>
  statement('widget_method', 'setWidgetVisible', widgetId, false)
