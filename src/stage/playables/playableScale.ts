import type { Container } from 'pixi.js'

import { fit_scale } from '../geometry.ts'
import type { StageApp } from '../stageApp.ts'

/** By that factor, or into the view. */
export function scaleNode(node: Container, app: StageApp, scale?: number): void {
  node.scale.set(scale ?? fit_scale(node.getSize(), app.get_app_view_size()))
}

/** Nothing is mirrored: a negative factor counts as 0. */
export function setNodeScale(node: Container, x: number, y = x): void {
  node.scale.set(Math.max(0, x), Math.max(0, y))
}
