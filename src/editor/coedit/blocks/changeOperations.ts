// What changes of single properties do to the shared document.
import type { JSONOp } from 'ot-json1'

import { type ChangeEvent, type I, is_valid_number, TU } from '#blocks/tamber.ts'
import { getEditorWorkspace } from '#editor/blocklang/workspaces/editorWorkspace.ts'

import { getPartnerName, isPair, isText, isTruthValue, isVisibility } from './blockValues.ts'
import { generate_mutate_op } from './fragmentOperations.ts'
import { attempt, inSequence, removeAt, setAt } from './screenOperations.ts'

interface Property {
  target: 'blocks' | 'comments'
  key: string
  isValid: (value: unknown) => boolean
  complaint: string
}

/** Events and records name them differently. */
const PROPERTIES: Record<string, Property | undefined> = {
  comment_text: {
    target: 'comments',
    key: 'text',
    isValid: isText,
    complaint: 'Invalid edit comment event',
  },
  comment_expand: {
    target: 'comments',
    key: 'pinned',
    isValid: isTruthValue,
    complaint: 'Invalid expand comment event',
  },
  comment_color: {
    target: 'comments',
    key: 'color_theme',
    isValid: isText,
    complaint: 'Invalid change comment color event',
  },
  comment_resize: {
    target: 'comments',
    key: 'size',
    isValid: isPair,
    complaint: 'Invalid resize comment event',
  },
  collapsed: {
    target: 'blocks',
    key: 'collapsed',
    isValid: isTruthValue,
    complaint: 'Invalid collapse block event',
  },
  disabled: {
    target: 'blocks',
    key: 'disabled',
    isValid: isTruthValue,
    complaint: 'invalid disabled event',
  },
  visibility: {
    target: 'blocks',
    key: 'visible',
    isValid: isVisibility,
    complaint: 'invalid visibility event. ',
  },
}

export const generate_change_event_op = (json: I.WorkspaceJson, event: ChangeEvent): JSONOp =>
  attempt('Generating Change Op', () => {
    const { element } = event
    const [id, name, value] = [event.get_block_id(), event.get_name(), event.get_new_value()]
    const property = PROPERTIES[element]
    if (property) {
      const { target, key, isValid, complaint } = property
      if (!isValid(value)) throw new Error(complaint)
      return inSequence(
        json,
        (now) => setAt(now, [target, id, key], value),
        // From then on its height follows the text no more.
        (now) => (key === 'size' ? setAt(now, [target, id, 'auto_layout'], false) : null),
      )
    }
    switch (element) {
      case 'comment':
        return generate_block_comment_op(json, event)
      case 'mutation':
      case 'change_procedure_param': {
        const piece = event.get_new_json()
        if (!piece) throw new Error('Invalid mutate event. ')
        return generate_mutate_op(json, id, piece)
      }
      case 'field':
      case 'procedure_rename':
        if (typeof name !== 'string' || typeof value !== 'string') {
          throw new Error('invalid edit field event.')
        }
        return generate_edit_field_op(json, id, name, value)
      case 'field_default_value':
        if (typeof name !== 'string' || !isTruthValue(value)) {
          throw new Error('invalid field default value event. ')
        }
        return setAt(json, ['blocks', id, 'field_extra_attr', name, 'has_been_edited'], value)
      default:
        throw new Error(`unimplemented event type ${element}`)
    }
  })

function generate_block_comment_op(json: I.WorkspaceJson, event: ChangeEvent): JSONOp {
  const block = event.get_block_id()
  const added = event.get_new_comment()
  const removed = event.get_old_value()
  const id = removed instanceof Element ? (removed.getAttribute('id') ?? '') : ''
  return inSequence(
    json,
    (now) => (added ? setAt(now, ['comments', added.id], added) : removeAt(now, ['comments', id])),
    (now) => setAt(now, ['blocks', block, 'comment'], added?.id ?? null),
  )
}

function generate_edit_field_op(
  json: I.WorkspaceJson,
  id: string,
  name: string,
  value: string,
): JSONOp {
  const field = getEditorWorkspace()?.get_block_by_id(id)?.get_field(name)
  if (!field) return null
  const isWord = name === 'NUM' && TU.base.is_field_number(field) && field.allow_text
  const key = isWord && !is_valid_number(value) ? 'TEXT' : name
  const { fields } = json.blocks[id] ?? {}
  const partner = getPartnerName(key)
  const isRenamed = partner && fields && !(key in fields)
  return inSequence(
    json,
    (now) => (isRenamed ? removeAt(now, ['blocks', id, 'fields', partner]) : null),
    (now) => setAt(now, ['blocks', id, 'fields', key], value),
  )
}
