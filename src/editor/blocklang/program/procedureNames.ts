/** The name in the program: two screens may have functions of the same name. */
export const procedureFunctionName = (name: string, screenId: string): string =>
  `$${screenId.replace(/-/g, '$')}_${encodeURI(name).replace(/%/g, '$')}`

const TAKEN_NAMES = new Set(
  `await break case catch class const continue debugger default delete do else enum export extends
  false finally for function if import in instanceof new null return super switch this throw true try
  typeof var void while with yield implements interface let package private protected public static
  arguments eval
  Tovi ToviExtension asyncScheduler AsyncScheduler arrayCurrentItem undefined`.split(/\s+/),
)

/** People may give a parameter any name, also one that means something else in a program. */
export const parameterName = (name: string): string => (TAKEN_NAMES.has(name) ? `${name}$` : name)
