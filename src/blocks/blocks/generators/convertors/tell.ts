import type { JsonJavaScriptGenerator } from '../javascriptGenerator.ts'
import { find_name, type NamePairs } from './names.ts'
import { type BlockParts, register_convertors } from './readBlock.ts'

export function load_json_js_generator_tell(
  generator: JsonJavaScriptGenerator,
  get_pairs: () => NamePairs,
): void {
  const call =
    (operation: string) =>
    ({ field, statement }: BlockParts) => {
      const name = find_name(get_pairs(), field('sprite'))
      return `${operation}('${name}', function() {\n${statement('DO')}});\n`
    }
  register_convertors(generator, {
    tell: call('call_events_of'),
    sync_tell: call('call_sync_events_of'),
  })
}
