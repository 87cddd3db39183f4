import type { Vec2 } from './util/vec2.ts'
import type { WorkspaceSvg } from './workspace/workspaceSvg.ts'

export interface Utils {
  hide_chaff(onlyPopups?: boolean): void
  gen_uid(): string
  is_3d_supported(): boolean
  run_after_page_load(callback: () => void): void
  svg_resize(workspace: WorkspaceSvg): void
  set_language(code?: string): void
  get_scale(element: Element): number
  get_relative_xy(element: Element): Vec2
  get_injection_div_xy(element: Element): Vec2
  common_word_suffix(texts: string[]): number
  common_word_prefix(texts: string[]): number
  is_target_input(event: Event): boolean
  check_message_references(message: string): boolean
  mouse_to_svg(event: MouseEvent, svg: SVGSVGElement, matrix?: DOMMatrix): DOMPoint
  is_right_button(event: MouseEvent): boolean
  confirm(message: string, callback: (answer: boolean) => void): void
  replace_message_references(message: string): string
  tokenize_interpolation(message: string): (string | number)[]
  get_svg_size(svg: SVGSVGElement): { width: number | undefined; height: number | undefined }
  set_transform_style(
    element: HTMLElement | SVGElement,
    x?: number,
    y?: number,
    scale?: number,
  ): void
  parse_attrs(text: string | undefined): Record<string, string>
  dom_to_string(node: Node): string
  string_to_dom(text: string): Element | undefined
  measure_text(text: string, font: string): number
  get_cached_width(element: SVGTextElement): number
}
export class Utils {
  cache_reference = 0

  start_text_cache(): void {
    this.cache_reference++
  }
  stop_text_cache(): void {
    this.cache_reference--
  }
}
