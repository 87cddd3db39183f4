import 'pixi.js/filters'
import {
  defaultFilterVert,
  Filter,
  type FilterSystem,
  GlProgram,
  type Rectangle,
  type RenderSurface,
  type Texture,
  UniformGroup,
} from 'pixi.js'

import type { Point } from '../geometry.ts'
import { AffineTransform } from './affineTransform.ts'
import { filterAreaOf } from './filterArea.ts'

/**
 * Where a point of the picture is drawn, and where it is to show. Both are stage units from the
 * canvas's top left corner.
 */
export type Anchor = readonly [source: Point, target: Point]

interface SoftFilterOptions {
  /** How many anchors the filter is built for. */
  max_num_anchors: number
  /** Each names its corners by the anchors' indices. */
  triangles: readonly (readonly [number, number, number])[]
  anchors?: readonly Anchor[]
}

/** Around a bent picture, for its next moves. */
const SPARE = 5

/** Bends a picture: each triangle of the canvas shows what lies in the matching one of the picture. */
export class SoftFilter extends Filter {
  readonly max_num_anchors: number
  readonly triangle_top_points: SoftFilterOptions['triangles']
  /** Six numbers for each triangle: its corners on the canvas. */
  readonly triangles: Float32Array
  /** Six numbers for each triangle: its map from the canvas to the picture. */
  readonly transform_matrixes: Float32Array
  /** The filters that the picture has instead when it isn't bent. */
  filters_cache: readonly Filter[] = []
  readonly #warp: UniformGroup
  readonly #corner: Float32Array
  /** What was drawn last, with the padding. */
  #frame: Rectangle | undefined

  constructor({ max_num_anchors, triangles, anchors }: SoftFilterOptions) {
    const count = triangles.length
    const warp = new UniformGroup({
      uCorner: { value: new Float32Array(2), type: 'vec2<f32>' },
      uTriangles: { value: new Float32Array(count * 6), type: 'vec2<f32>', size: count * 3 },
      uMatrixes: { value: new Float32Array(count * 6), type: 'vec3<f32>', size: count * 2 },
    })
    super({
      glProgram: GlProgram.from({
        vertex: defaultFilterVert,
        fragment: FRAGMENT.replace(/TRIANGLE_COUNT/g, String(count)),
        name: 'warp-filter',
      }),
      resources: { warp },
      resolution: 'inherit',
    })
    this.#warp = warp
    this.#corner = warp.uniforms.uCorner
    this.max_num_anchors = max_num_anchors
    this.triangle_top_points = triangles
    this.triangles = warp.uniforms.uTriangles
    this.transform_matrixes = warp.uniforms.uMatrixes
    if (anchors) this.set_anchors(anchors)
  }

  /** With the view's size the filter grows as far as the bent picture reaches. */
  set_anchors(anchors: readonly Anchor[], width?: number, height?: number): void {
    if (anchors.length > this.max_num_anchors) {
      console.error(
        `Length of anchors (${anchors.length}) exceeds the maximum anchors length (${this.max_num_anchors}) which decided when the filter was constructed. `,
      )
    }
    if (width !== undefined && height !== undefined) this.#grow(anchors, width, height)
    this.triangle_top_points.forEach((corners, index) => {
      const [i, j, k] = corners.map((corner) => anchors[corner]!) as [Anchor, Anchor, Anchor]
      const places = [i, j, k].flatMap(([, { x, y }]) => [Math.floor(x), Math.floor(y)])
      const { a, b, c, d, e, f } = new AffineTransform(flip(i), flip(j), flip(k))
      this.triangles.set(places, index * 6)
      this.transform_matrixes.set([a, b, c, d, e, f], index * 6)
    })
  }

  /** The box around all that shows, within a view of that size. */
  compute_target_rect(anchors: readonly Anchor[], width: number, height: number) {
    const targets = anchors.slice(0, this.max_num_anchors).map(([, target]) => target)
    const xs = targets.map(({ x }) => x)
    const ys = targets.map(({ y }) => y)
    return {
      top: Math.max(0, Math.min(...ys)),
      right: Math.min(width, Math.max(...xs)),
      bottom: Math.min(height, Math.max(...ys)),
      left: Math.max(0, Math.min(...xs)),
    }
  }

  override apply(
    system: FilterSystem,
    input: Texture,
    output: RenderSurface,
    clear: boolean,
  ): void {
    this.#frame = filterAreaOf(system, input)
    this.#corner.set([this.#frame.x, this.#frame.y])
    this.#warp.update()
    super.apply(system, input, output, clear)
  }

  #grow(anchors: readonly Anchor[], width: number, height: number): void {
    if (!this.#frame) return
    const frame = this.#frame.clone().pad(-this.padding)
    if (frame.width <= 0 || frame.height <= 0) return
    const target = this.compute_target_rect(anchors, width, height)
    const reach = Math.max(
      0,
      frame.left - target.left,
      frame.top - target.top,
      target.right - frame.right,
      target.bottom - frame.bottom,
    )
    this.padding = reach + SPARE
  }
}

const flip = ([source, target]: Anchor): Anchor => [target, source]

// Texels are read at their middles, or the picture would blur. Colours are premultiplied.
const FRAGMENT = `precision highp float;

in vec2 vTextureCoord;
out vec4 finalColor;

uniform sampler2D uTexture;
uniform vec4 uInputSize;
uniform vec4 uInputPixel;
uniform vec2 uCorner;
uniform vec2 uTriangles[TRIANGLE_COUNT * 3];
uniform vec3 uMatrixes[TRIANGLE_COUNT * 2];

float side(vec2 from, vec2 to, vec2 point) {
  return (to.x - from.x) * (point.y - from.y) - (to.y - from.y) * (point.x - from.x);
}

void main() {
  vec2 place = vTextureCoord * uInputSize.xy + uCorner;
  vec4 color = vec4(0.0);
  for (int i = 0; i < TRIANGLE_COUNT; i++) {
    vec2 a = uTriangles[i * 3];
    vec2 b = uTriangles[i * 3 + 1];
    vec2 c = uTriangles[i * 3 + 2];
    if (any(lessThan(place, min(a, min(b, c)))) || any(greaterThan(place, max(a, max(b, c))))) continue;
    vec3 sides = vec3(side(a, b, place), side(b, c, place), side(c, a, place));
    if (any(lessThan(sides, vec3(0.0))) && any(greaterThan(sides, vec3(0.0)))) continue;
    vec2 origin = vec2(
      dot(uMatrixes[i * 2], vec3(place, 1.0)),
      dot(uMatrixes[i * 2 + 1], vec3(place, 1.0))
    );
    vec2 texel = floor((origin - uCorner) * uInputSize.zw * uInputPixel.xy) + 0.5;
    vec4 found = texture(uTexture, texel * uInputPixel.zw);
    if (found.a > 0.9) {
      color = found;
      break;
    }
    color = found + color * (1.0 - found.a);
  }
  finalColor = color;
}
`
