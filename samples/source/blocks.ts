// Writes programs in the form that the editor gives them: each function is a block of the editor.
// A block's text depends on the screen that holds it, so it's written when the screen is packed.
import type * as Tovi from '#player/operations.ts'

/** What a program can call: a misspelt name doesn't compile. */
export type Operation = keyof typeof Tovi | `AudioPlayer.${keyof typeof Tovi.AudioPlayer}`

export interface Place {
  screenId: string
  newBlockId: () => string
}

export type Block = (place: Place) => string
export type Input = Block | string | number | boolean

const written = (input: Input, place: Place) =>
  typeof input === 'function' ? input(place) : JSON.stringify(input)

const call = (operation: Operation, inputs: Input[], place: Place) =>
  `${interfaceOf(operation, inputs)}.${operation}(${inputs.map((input) => written(input, place)).join(', ')})`

/** Widgets that authors wrote have an entrance of their own for these. */
const interfaceOf = (operation: Operation, [idOrType]: Input[]) =>
  ['callMethod', 'getProperty', 'setProperty', 'onWidgetEvent'].includes(operation) &&
  /^(UNSAFE_)?EXTENSION_/.test(String(idOrType))
    ? 'ToviExtension'
    : 'Tovi'

const comment = (blockId: string, blockType: string) =>
  `/* blockId=${blockId};blockType=${blockType} */ `

const indented = (blocks: Block[], place: Place) =>
  blocks
    .map((block) => block(place))
    .join('')
    .replace(/^(?=.)/gm, '  ')

/** A block that gives what the operation answers. */
export const value =
  (blockType: string, operation: Operation, ...inputs: Input[]): Block =>
  (place) =>
    comment(place.newBlockId(), blockType) + call(operation, inputs, place)

/** A block that calls the operation and names itself in whatever the operation reports. */
export const statement =
  (blockType: string, operation: Operation, ...inputs: Input[]): Block =>
  (place) => {
    const blockId = place.newBlockId()
    const context = JSON.stringify({ blockId, blockType, screenId: place.screenId })
    const code = `${call(operation, inputs, place)};\n`
    return `${comment(blockId, blockType)}await Tovi.withContextAsync(async ()=> {  ${code} }, ${context}); \n`
  }

/** Like a statement, and the next block waits for its end. */
export const awaited =
  (blockType: string, operation: Operation, ...inputs: Input[]): Block =>
  (place) => {
    const blockId = place.newBlockId()
    const context = JSON.stringify({ blockId, blockType, screenId: place.screenId })
    const code = `await ${call(operation, inputs, place)};\n`
    return `${comment(blockId, blockType)}await Tovi.withContextAsync(async ()=> {  ${code} }, ${context}); \n`
  }

/** Some blocks do without the context. */
const bareStatement =
  (blockType: string, operation: Operation, ...inputs: Input[]): Block =>
  (place) =>
    `${comment(place.newBlockId(), blockType)}${call(operation, inputs, place)};\n`

// Events

const plannedEvent =
  (blockType: string, operation: Operation, id: Input, body: Block[]): Block =>
  (place) =>
    `${comment(place.newBlockId(), blockType)}Tovi.${operation}(${written(id, place)},  asyncScheduler.plan(async function() {\n${indented(body, place)}}));\n`

export const whenScreenOpens =
  (...body: Block[]): Block =>
  (place) =>
    plannedEvent('screen_on_open', 'onScreenOpen', place.screenId, body)(place)

export const whenPressed = (buttonId: string, ...body: Block[]) =>
  plannedEvent('button_on_press', 'onButtonPress', buttonId, body)

/** Widget types that a descriptor describes name their events, and the values that come with them. */
function widgetEvent(
  names: [widgetType: string, event: string, target: string],
  keys: string[],
  body: (...values: Block[]) => Block[],
  place: Place,
): string {
  const parameters = keys.map((key) => `_param_${key}`)
  const values = parameters.map<Block>(
    (name) =>
      ({ newBlockId }) =>
        comment(newBlockId(), 'widget_event_param') + name,
  )
  const registration = call('onWidgetEvent', names, place).slice(0, -1)
  return `${comment(place.newBlockId(), 'widget_event')}${registration},  async function(${parameters.join(', ')}) {\n${indented(body(...values), place)}});\n`
}

export const whenWidget =
  (widgetType: string, event: string, id: string, ...body: Block[]): Block =>
  (place) =>
    widgetEvent([widgetType, event, id], [], () => body, place)

/** The event brings a value with this key. */
export const whenWidgetTells =
  (
    widgetType: string,
    event: string,
    id: string,
    key: string,
    body: (value: Block) => Block[],
  ): Block =>
  (place) =>
    widgetEvent([widgetType, event, id], [key], body, place)

/** The same for all widgets of the type on the screen; the body is told which one. */
export const whenAnyWidget =
  (widgetType: string, event: string, body: (widget: Block) => Block[]): Block =>
  (place) =>
    widgetEvent([widgetType, event, place.screenId], ['widget'], body, place)

/** What the block does with the values that come later. */
export const branch =
  (keys: string[], body: (...values: Block[]) => Block[]): Block =>
  (place) => {
    const parameters = keys.map((key) => `_param_${key}`)
    const values = parameters.map<Block>(
      (name) =>
        ({ newBlockId }) =>
          comment(newBlockId(), 'param') + name,
    )
    return `async function(${parameters.join(', ')}) {\n${indented(body(...values), place)}}`
  }

const eventWithValue =
  (blockType: string, operation: Operation) =>
  (id: string, body: (value: Block) => Block[]): Block =>
  (place) => {
    const value: Block = ({ newBlockId }) =>
      `${comment(newBlockId(), `${blockType}_value`)}_param_value`
    return `${comment(place.newBlockId(), blockType)}Tovi.${operation}(${JSON.stringify(id)},  async function(_param_value) {\n${indented(body(value), place)}});\n`
  }

export const whenSwitched = eventWithValue('switch_on_change', 'argsOnSwitchWidgetChange')
export const whenSlid = eventWithValue('slider_on_change', 'argsOnSliderWidgetChange')
/** The value is the option's position. */
export const whenChosen = eventWithValue('radio_on_selected', 'argsOnRadioWidgetSelected')

/** The value is the position of the option that changed. */
export const whenTicked = eventWithValue('checkbox_on_change', 'argsOnCheckboxWidgetChange')
/** The value is the date or the time as a text. */
export const whenDatePicked = eventWithValue(
  'date_picker_on_select_done',
  'argsOnDatePickerSelectDone',
)
export const whenTimePicked = eventWithValue(
  'time_picker_on_select_done',
  'argsOnTimePickerSelectDone',
)

/** The value is the row, or the empty text beside the rows. */
export const whenRowPressed = eventWithValue('list_viewer_on_press', 'onListViewerPress')

export const whenPageFails = (webViewId: string, ...body: Block[]) =>
  plannedEvent('web_view_on_load_error', 'onWebViewWidgetLoadError', webViewId, body)

export const whenTyped = (inputId: string, ...body: Block[]) =>
  plannedEvent('input_on_change', 'onInputChange', inputId, body)

const roomEvent =
  (blockType: string, operation: Operation) =>
  (body: (value: Block) => Block[]): Block =>
  (place) =>
    `${comment(place.newBlockId(), blockType)}${call(operation, [branch(['value'], body)], place)};\n`

/** The value is the player's name. */
export const whenPlayerComes = roomEvent('room_enter', 'argsOnRoomMemberJoin')
export const whenPlayerGoes = roomEvent('room_exit', 'argsOnRoomMemberLeave')
export const whenRoomFails = roomEvent('room_network_error', 'onRoomError')
export const whenRoomTells = eventWithValue('room_receive_message', 'argsOnRoomMessage')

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

export const repeat =
  (times: Input, ...body: Block[]): Block =>
  (place) =>
    `${comment(place.newBlockId(), 'loop_finitely')}await asyncScheduler.loopFinitely(async function() {\n${indented(body, place)}}, ${written(times, place)});\n`

export const repeatForever =
  (...body: Block[]): Block =>
  (place) =>
    `${comment(place.newBlockId(), 'loop_infinitely')}await asyncScheduler.loopInfinitely(async function() {\n${indented(body, place)}});\n`

/** Looks at the condition before each round. */
export const repeatWhile =
  (condition: Block, ...body: Block[]): Block =>
  (place) =>
    `${comment(place.newBlockId(), 'loop_conditionally')}await asyncScheduler.loopConditionally(async function() {\n${indented(body, place)}}, ${isTrue(condition(place))});\n`

/** Of numbers only 0 is false, and every text is true. */
const isTrue = (condition: string) => `async function () {
    if (typeof (${condition}) === "boolean") {
      return ((${condition}) === true);
    } else if (typeof (${condition}) === "number" && (${condition}) === 0) {
      return (false === true);
    }
    return (true === true);
  }`

export const waitSeconds =
  (seconds: Input): Block =>
  (place) =>
    `${comment(place.newBlockId(), 'sleep')}await AsyncScheduler.sleep(${written(seconds, place)} * 1000);\n`

/** Timers count in seconds. */
export const startTimer = (name: string) => statement('timer_start', 'startTiming', name)
export const restartTimer = (name: string) => statement('timer_reset', 'resetTiming', name)
export const secondsSince = (name: string) => value('timer_get_value', 'getTimingValue', name)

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

export const procedure = (name: string, ...body: Block[]) => procedureWith(name, [], ...body)

export const procedureWith =
  (name: string, parameters: string[], ...body: Block[]): Block =>
  (place) =>
    `${comment(place.newBlockId(), 'procedures_2_defnoreturn')}async function ${functionName(name, place.screenId)}(${parameters.join(', ')}) {\n${indented(body, place)}}\n`

export const parameter =
  (name: string): Block =>
  (place) =>
    `${name} ${comment(place.newBlockId(), 'procedures_2_parameter').trimEnd()}`

export const giveBack =
  (result: Input): Block =>
  (place) => {
    const note = comment(place.newBlockId(), 'procedures_2_return_value')
    return `${note}return ${note}${written(result, place)};\n`
  }

export const callProcedure =
  (name: string, ...inputs: Input[]): Block =>
  (place) => {
    const blockId = place.newBlockId()
    const blockType = 'procedures_2_callnoreturn'
    return `${comment(blockId, blockType)}${procedureCall(name, inputs, { blockId, blockType }, place)};\n`
  }

/** What the procedure gives back. */
export const resultOf =
  (name: string, ...inputs: Input[]): Block =>
  (place) =>
    procedureCall(
      name,
      inputs,
      { blockId: place.newBlockId(), blockType: 'procedures_2_callreturn' },
      place,
    )

function procedureCall(name: string, inputs: Input[], block: object, place: Place): string {
  const { screenId } = place
  const called = functionName(name, screenId)
  const call = JSON.stringify({ functionName: called, screenId })
  const passed = [called, call, ...inputs.map((input) => written(input, place))].join(', ')
  const context = JSON.stringify({ ...block, screenId })
  return `await Tovi.withContextAsync(async ()=> { return (await Tovi.tryExecute(${passed})) }, ${context}) `
}

// Values

export const join = (...inputs: Input[]) => value('text_join', 'concatStrings', ...inputs)

export const calculate = (
  left: Input,
  operator: 'ADD' | 'MINUS' | 'MULTIPLY' | 'DIVIDE' | 'POWER',
  right: Input,
) => value('math_operation', 'mathOperation', operator, left, right)

export const randomInteger = (from: number, to: number) =>
  value('math_random_integer', 'getRandomInteger', from, to)

export const compare = (
  left: Input,
  operator: 'EQ' | 'NEQ' | 'LT' | 'LTE' | 'GT' | 'GTE',
  right: Input,
) => value('math_compare', 'compareNumbers', operator, left, right)

export const round = (mode: 'ROUND' | 'CEIL' | 'FLOOR', number: Input) =>
  value('math_round', 'mathRound', mode, number)

export const both = (left: Input, right: Input) =>
  value('logic_operation', 'logicOperation', 'AND', left, right)

export const either = (left: Input, right: Input) =>
  value('logic_operation', 'logicOperation', 'OR', left, right)

export const contains = (text: Input, part: Input) =>
  value('text_check_contain', 'checkStringContain', text, part)

export const lengthOf = (text: Input) => value('text_get_length', 'getStringLength', text)

/** Positions count from 1. */
export const slice = (text: Input, from: Input, to: Input) =>
  value('text_slice', 'extractString', text, from, to)

export const convert = (input: Input, type: 'number' | 'string' | 'boolean') =>
  value('text_convert_type', 'convertValueType', input, type)

// Lists

export const list = (id: string) => value('array_get', 'getVariableValue', id)

export const append = (listId: string, item: Input) =>
  statement('lists_append', 'pushArrayItem', list(listId), item, listId)

export const lengthOfList = (listId: string) =>
  value('array_get_length', 'getArrayLength', list(listId))

/** Positions count from 1. */
export const removeItem = (listId: string, position: number) =>
  statement(
    'array_remove_item',
    'removeArrayItemByIndex',
    list(listId),
    () => `${position} - 1`,
    listId,
  )

export const removeAllItems = (listId: string) =>
  statement('array_remove_item', 'removeAllArrayItem', list(listId), listId)

export const replaceItem = (listId: string, position: number, to: Input) =>
  statement(
    'lists_replace',
    'setArrayItemByIndex',
    list(listId),
    to,
    () => `${position} - 1`,
    listId,
  )

/** The list is a variable, or an item of another list. Positions count from 1. */
export const itemOf =
  (from: string | Block, position: Input): Block =>
  (place) => {
    const { screenId } = place
    const blockType = 'array_get_item'
    const context = JSON.stringify({ blockId: place.newBlockId(), blockType, screenId })
    const items = typeof from === 'string' ? list(from) : from
    const index: Block = () => `${written(position, place)} - 1`
    const read = call('getArrayItemByIndex', [items, index], place)
    return `await Tovi.withContextAsync(async ()=> { return ${read} }, ${context}) `
  }

// Documents on the phone

export const stored = (workId: string, documentId: string, key: string) =>
  value('new_local_document_get_field_item', 'getLocalDocumentFieldItem', workId, documentId, key)

export const store = (workId: string, documentId: string, key: string, to: Input) =>
  statement(
    'new_local_document_set_field_item',
    'setLocalDocumentFieldItem',
    workId,
    documentId,
    key,
    to,
  )

// Tables in the cloud

/** All rows whose cell in the column compares so, each a list of its cells. */
export const findRows = (
  tableId: string,
  [column, operator, to]: [column: string, operator: 'EQ' | 'NEQ', to: Input],
  found: (rows: Block) => Block[],
  ...failed: Block[]
) =>
  awaited(
    'cloudTable_query_by_column',
    'cloudTableQuery',
    tableId,
    column,
    operator,
    to,
    branch(['rows'], found),
    branch([], () => failed),
  )

export const addRow = (tableId: string, row: Input, done: Block[], failed: Block[]) =>
  awaited(
    'cloudTable_insert',
    'cloudTableInsertRow',
    tableId,
    row,
    branch([], () => done),
    branch([], () => failed),
  )

// Tables on the phone

/** Rows count from 1. */
export const cellOf = (tableId: string, column: string, row: Input) =>
  value('table_get_value', 'tableDataGetValueByColumnAndRow', tableId, column, row)

export const countRows = (tableId: string) =>
  value('table_get_row_length', 'tableDataGetRowLength', tableId)

/** The cells by the ids of their columns. */
export const appendRow = (tableId: string, cells: Record<string, Input>) =>
  statement('table_insert_last_row', 'tableDataInsertLastRow', tableId, (place) => {
    const entries = Object.entries(cells).map(([id, input]) => `${id}: ${written(input, place)}`)
    return `{${entries.join(', ')}}`
  })

export const setCell = (tableId: string, column: string, row: Input, to: Input) =>
  statement('table_set_value', 'tableDataSetValueByColumnAndRow', tableId, column, row, to)

export const deleteAllRows = (tableId: string) =>
  statement('table_delete_all_row', 'tableDataDeleteAllRow', tableId)

export const deleteRow = (tableId: string, row: Input) =>
  statement('table_delete_row', 'tableDataDeleteRowByIndex', tableId, row)

// Widgets

export const property = (widget: Input, key: string) =>
  value('widget_get', 'getProperty', widget, key)

export const setProperty = (widgetId: string, key: string, to: Input) =>
  statement('widget_set', 'setProperty', widgetId, key, to)

export const callMethod = (widgetId: string, method: string, ...inputs: Input[]) =>
  awaited('widget_method', 'callMethod', widgetId, method, ...inputs)

export const setText = (textId: string, to: Input) =>
  statement('text_set_content', 'setTextWidgetContent', textId, to)

export const playSound = (audioId: string) =>
  statement('audio_play_sound', 'audioPlaySound', audioId)

export const stopSound = (audioId: string) =>
  statement('audio_stop_sound', 'audioStopSound', audioId)

export const show = (widgetId: string) =>
  statement('widget_method', 'setWidgetVisible', widgetId, true)

export const hide = (widgetId: string) =>
  statement('widget_method', 'setWidgetVisible', widgetId, false)

export const setX = (widgetId: string, to: Input) =>
  statement('widget_set', 'setWidgetPositionX', widgetId, to)

export const setY = (widgetId: string, to: Input) =>
  statement('widget_set', 'setWidgetPositionY', widgetId, to)

// The phone

/** What pulls on the phone along its width or its height, up to 9.81. */
export const gravity = (axis: 'X' | 'Y') =>
  value('gyroscope_phone_get_orientation_value', `getGyroscopeGravity${axis}`)

export const vibrate = (seconds: number) =>
  bareStatement('phone_vibrate', 'startDeviceVibrating', () => `${seconds} * 1000`)

const getPhoto =
  (blockType: string, operation: Operation) =>
  (body: (photo: Block) => Block[]): Block =>
  (place) => {
    const photo: Block = ({ newBlockId }) => `${comment(newBlockId(), 'camera_photo')}_param_photo`
    return `${comment(place.newBlockId(), blockType)}await Tovi.${operation}(async function(_param_photo) {\n${indented(body(photo), place)}});\n`
  }

// These blocks go on once the photo has been dealt with, or when there is none.
export const choosePhoto = getPhoto('camera_choose_photo', 'getCameraChoosePhoto')
export const takePhoto = getPhoto('camera_take_photo', 'getCameraTakePhoto')

export const setPicture = (imageId: string, to: Input) =>
  statement('widget_set', 'setImageWidgetImageId', imageId, to)

export const markOption = (radioId: string, position: Input, answer: 'correct' | 'incorrect') =>
  statement('radio_set_feedback', 'setRadioWidgetOptionFeedback', radioId, position, answer)

export const disableOption = (radioId: string, position: Input) =>
  statement(
    'radio_set_option_state',
    'setRadioWidgetOptionSelectedOrDisabled',
    radioId,
    position,
    'disabled',
  )
