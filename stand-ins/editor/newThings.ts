// What one can make right where a block names it.
import { generateId } from '#base/ids.ts'
import { isValidIdentifier } from '#base/names.ts'
import { dispatchEditorAction, editorStore, selectCurrentScreenId } from '#editor/editor.ts'

type SetBlockValue = (id: string) => void

interface NewThing {
  /** Message ids. */
  title: string
  placeholder: string
  taken: string
  add: (name: string, setBlockValue: SetBlockValue) => void
}

/** By the name of the field. All screens know them, but for broadcasts. */
export const newThings: Record<string, NewThing | undefined> = {
  VAR: {
    title: 'addPrimitiveVariableName',
    placeholder: 'addPrimitiveVariableNamePlaceholder',
    taken: 'primitiveVariableNameRepeat',
    add: (name, setBlockValue) =>
      dispatchEditorAction({
        type: 'ASYNC_ADD_PRIMITIVE_VARIABLE',
        payload: {
          variableType: 'GLOBAL',
          id: generateId('VARIABLE'),
          name,
          defaultValue: 0,
          setBlockValue,
        },
      }),
  },
  ARRAY: {
    title: 'addArrayVariableName',
    placeholder: 'addArrayVariableNamePlaceholder',
    taken: 'arrayVariableNameRepeat',
    add: (name, setBlockValue) =>
      dispatchEditorAction({
        type: 'ASYNC_ADD_ARRAY_VARIABLE',
        payload: {
          arrayType: 'GLOBAL',
          id: generateId('ARRAY'),
          name,
          defaultValue: [],
          setBlockValue,
        },
      }),
  },
  OBJECT: {
    title: 'object.createNewObject',
    placeholder: 'object.createNewObjectNamePlaceholder',
    taken: 'object.nameRepeat',
    add: (name, setBlockValue) =>
      dispatchEditorAction({
        type: 'ASYNC_ADD_OBJECT_VARIABLE',
        payload: {
          scopeType: 'GLOBAL',
          id: generateId('OBJECT'),
          name,
          defaultValue: {},
          setBlockValue,
        },
      }),
  },
  BROADCAST: {
    title: 'addBroadcast',
    placeholder: 'addBroadcastTitlePlaceholder',
    taken: 'broadcastExisted',
    add: (name, setBlockValue) =>
      dispatchEditorAction({
        type: 'ASYNC_ADD_BROADCAST',
        payload: {
          name,
          screenId: selectCurrentScreenId(editorStore.getState())!,
          setBlockValue,
        },
      }),
  },
}

export const askForNewName = (
  { title, placeholder, taken, add }: NewThing,
  names: readonly string[],
  setBlockValue: SetBlockValue,
): void =>
  void dispatchEditorAction({
    type: 'SHOW_COMMON_INPUT_DIALOG',
    payload: {
      title,
      placeholder,
      maxLength: 20,
      validator(text) {
        if (!text) return 'invalidVariableNoValue'
        if (names.includes(text)) return taken
        if (/^[\d_]/.test(text)) return 'invalidVariableFirstChar'
        return isValidIdentifier(text) ? undefined : 'invalidVariableName'
      },
      confirmCallback: (name) => add(name, setBlockValue),
    },
  })
