import { ProcedureManager, register_procedure_blocks, Tamber } from '#blocks/tamber.ts'

/** The functions of the page. */
export const functions = new ProcedureManager()

/** The page's own questions stand in for an application's dialogs. */
const ask = async (question: string, text?: string) => {
  const answer = window.prompt(question, text) ?? ''
  return answer === text ? '' : answer
}

register_procedure_blocks(
  Tamber,
  functions,
  (id) => ask('函数名', functions.get_procedure_by_def(id)?.name),
  async () => ({ param_name: await ask('参数名') }),
)
