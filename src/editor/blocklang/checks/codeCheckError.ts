/** What stops a program before it runs, with the key of the text that tells the user. */
const MESSAGES = {
  FUNCTION_IS_UNDEF: 'functionIsUndefined',
  NO_RETURN_FUNCTION: 'noReturnFunction',
  RETURN_NOT_IN_FUNCTION: 'returnNotInFunction',
  PARAMETER_NOT_IN_FUNCTION: 'parameterNotInFunction',
  PARAM_NOT_IN_CONTEXT: 'paramNotInContext',
  LOOP_CONTROL_NOT_IN_LOOP: 'loopControlOutsideLoop',
  BROKEN_BLOCK: 'brokenBlock',
} as const
export type CodeCheckErrorType = keyof typeof MESSAGES

/** Leads the user to the block. */
export class CodeCheckError extends Error {
  readonly type: CodeCheckErrorType
  readonly screenId: string
  readonly blockId: string | undefined
  /** What the program's comment tells of the block, or else what the text names. */
  readonly data: ReadonlyMap<string, string> | undefined

  constructor(
    type: CodeCheckErrorType,
    screenId: string,
    blockId: string | undefined,
    data?: ReadonlyMap<string, string>,
  ) {
    super(MESSAGES[type])
    this.type = type
    this.screenId = screenId
    this.blockId = blockId
    this.data = data
  }
}
