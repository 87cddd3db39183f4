import { type Given, parse_attr_deep } from '../util/values.ts'
import type { Vec2 } from '../util/vec2.ts'

export interface FlyoutOptions {
  auto_close: boolean
  fixed_width: number | undefined
  min_width: number | undefined
  max_width: number | undefined
  corner_radius: number
  padding: { top: number; bottom: number; left: number; right: number }
  blocks: { default_gap: number; head_block_offset: Vec2 }
}

export const parse_flyout_options = (given?: Given<FlyoutOptions>): FlyoutOptions =>
  parse_attr_deep<FlyoutOptions>(
    {
      auto_close: true,
      // Named although unset: what the defaults lack is dropped.
      fixed_width: undefined,
      min_width: undefined,
      max_width: undefined,
      corner_radius: 0,
      padding: { top: 15, bottom: 20, left: 30, right: 30 },
      blocks: { default_gap: 16, head_block_offset: [0, 0] },
    },
    given,
  )
