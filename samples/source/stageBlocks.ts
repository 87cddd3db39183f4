// Blocks for what stands on a canvas. Places are in stage units from its middle, with y up.
import {
  awaited,
  type Block,
  branch,
  type Input,
  type Operation,
  statement,
  value,
} from './blocks.ts'

/**
 * An event call is built as a value block, which is an expression. Adding a semicolon and a line
 * break turns it into a statement that can stand on its own among others.
 */
const registration =
  (blockType: string, operation: Operation, ...inputs: Input[]): Block =>
  (place) =>
    `${value(blockType, operation, ...inputs)(place)};\n`

/**
 * The handler takes no arguments, so the body can be a plain list of blocks, wrapped in a function
 * only because branch asks for one.
 */
export const whenActorPressed = (actorId: string, ...body: Block[]) =>
  registration(
    'actor_on_press',
    'onActorPress',
    actorId,
    branch([], () => body),
  )

/** Again and again, for as long as the actor is held. */
export const whileCanvasPressed = (canvasId: string, body: (x: Block, y: Block) => Block[]) =>
  registration('canvas_on_hold', 'argsOnCanvasPressHold', canvasId, branch(['x', 'y'], body))

/**
 * The body is a function because x and y exist only inside the handler: branch declares them and
 * passes them in as blocks. It differs from whileCanvasPressed only in the event it registers for.
 */
export const whenCanvasPressed = (canvasId: string, body: (x: Block, y: Block) => Block[]) =>
  registration('canvas_on_press_in', 'argsOnCanvasPressIn', canvasId, branch(['x', 'y'], body))

/**
 * Unlike the other two canvas events it hands no place to its body. Use moveToPointer, or remember
 * x and y from an earlier event.
 */
export const whenCanvasReleased = (canvasId: string, ...body: Block[]) =>
  registration(
    'canvas_on_press_out',
    'argsOnCanvasPressOut',
    canvasId,
    branch([], () => body),
  )

/**
 * Registered on the first actor, with the second as the one it meets. The body isn't told which
 * actors touched, so it has to name them itself.
 */
export const whenActorsTouch = (actorId: string, otherId: string, ...body: Block[]) =>
  registration(
    'actor_on_bump_actor',
    'onActorBumpActor',
    actorId,
    otherId,
    branch([], () => body),
  )

/**
 * An expression, not a statement: it goes in as the input of another block, such as the x of
 * moveTo.
 */
export const actorX = (actorId: Input) => value('actor_get_x', 'getActorPositionX', actorId)
export const actorY = (actorId: Input) => value('actor_get_y', 'getActorPositionY', actorId)

/**
 * A plain statement with no duration, where glideBy takes seconds and is awaited.
 */
export const moveTo = (actorId: Input, x: Input, y: Input) =>
  statement('actor_move_to_position', 'actorMoveToPosition', actorId, x, y)

/** To where finger or mouse was last. */
export const moveToPointer = (actorId: Input) =>
  statement('actor_move_to', 'actorMoveTo', actorId, '__mouse')

/** The next block waits until the actor has got there. */
export const glideBy = (actorId: Input, axis: 'X' | 'Y', distance: Input, seconds: Input) =>
  awaited(
    'actor_change_position_in_time',
    `changeActorPosition${axis}InTime`,
    actorId,
    distance,
    1,
    seconds,
  )

/**
 * Shares its operation with hideActor; only the block type and the flag differ.
 */
export const showActor = (actorId: Input) =>
  statement('actor_show', 'setActorVisible', actorId, true)

export const hideActor = (actorId: Input) =>
  statement('actor_hide', 'setActorVisible', actorId, false)

/**
 * Awaited like glideBy, so the blocks after it start once the fade is over. showActor is the plain
 * statement without a duration.
 */
export const fadeIn = (actorId: Input, seconds: Input) =>
  awaited('actor_fade_in', 'setActorFadeIn', actorId, seconds)

export const fadeOut = (actorId: Input, seconds: Input) =>
  awaited('actor_fade_out', 'setActorFadeOut', actorId, seconds)

/**
 * Sets the scale itself, so repeating it changes nothing more, while scaleBy adds up with each
 * run.
 */
export const scaleTo = (actorId: Input, percent: Input) =>
  statement('actor_set_scale', 'setActorScale', actorId, percent)

/**
 * The last argument is fixed at 1, as in glideBy, and callers can't set it.
 */
export const scaleBy = (actorId: Input, percent: Input) =>
  statement('actor_change_scale', 'changeActorScale', actorId, percent, 1)

/** Until another action begins. */
export const playAction = (actorId: Input, action: Input, intervalMs: number) =>
  statement('actor_play_action', 'actorPlayAction', actorId, action, intervalMs, () => 'Infinity')

/**
 * Takes a duration but is built as a plain statement, not with awaited as the fades are. Add a
 * wait of the same length where the next block must come after the words.
 */
export const say = (actorId: Input, words: Input, seconds: Input) =>
  statement('actor_talk', 'showActorTalkDialog', actorId, words, seconds)

export const think = (actorId: Input, words: Input, seconds: Input) =>
  statement('actor_think', 'showActorThinkDialog', actorId, words, seconds)

/**
 * Relative to the present direction, so it adds up when repeated; face sets the direction
 * outright.
 */
export const turn = (actorId: Input, degrees: Input) =>
  statement('actor_rotate', 'actorRotate', actorId, degrees)

export const face = (actorId: Input, degrees: Input) =>
  statement('actor_set_rotation', 'actorSetRotation', actorId, degrees)

/**
 * Takes no axis, unlike glideBy: the way it goes depends on the actor's direction, so turn or face
 * comes first.
 */
export const moveForward = (actorId: Input, distance: Input) =>
  statement('actor_move_forward', 'actorMoveForward', actorId, distance)

/**
 * Pen blocks take the id of a brush, not of an actor or a canvas.
 */
export const penDown = (brushId: Input) => statement('brush_pen_down', 'setBrushPenDown', brushId)
export const penUp = (brushId: Input) => statement('brush_pen_up', 'setBrushPenUp', brushId)

export const setPenColour = (brushId: Input, colour: Input) =>
  statement('brush_set_color', 'setBrushColor', brushId, colour)

export const setPenSize = (brushId: Input, size: Input) =>
  statement('brush_set_pen_size', 'setBrushPenSize', brushId, size)

/**
 * Takes the canvas, not a brush, so it isn't limited to the lines of one pen.
 */
export const clearDrawing = (canvasId: Input) =>
  statement('canvas_clear_all_brush', 'clearCanvasBrush', canvasId)

/**
 * Hands the picture on unchanged to an operation that expects a picture's id.
 */
export const setCanvasPicture = (canvasId: Input, picture: Input) =>
  statement('canvas_set_background_image', 'setCanvasBackgroundImageId', canvasId, picture)

/** What the canvas shows, as a picture. */
export const pictureOf =
  (canvasId: Input): Block =>
  (place) =>
    `await ${value('canvas_to_data_url', 'canvasToDataUrl', canvasId)(place)}`

/** From 0 to 360, the others to 100. */
export const colour = (hue: Input, saturation: number, brightness: number) =>
  value('color_hsva', 'getColorHsva', hue, saturation, brightness, 100)
