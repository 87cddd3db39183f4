/*
 * Remembers which stage object holds a renderer node, and tells the kinds of stage objects apart
 * by their type field. The classes are imported as types only, so using these checks loads none of
 * them.
 */
import type { Container } from 'pixi.js'

import type { Actor } from './actor/actor.ts'
import type { ActorWrapper } from './actor/actorWrapper.ts'
import type { DraggableSprite } from './draggableSprite.ts'
import type { StageScene } from './stageScene.ts'
import { StageNodeType, WrapperType } from './stageTypes.ts'

type Owner = Actor | ActorWrapper | StageScene | DraggableSprite

const owners = new WeakMap<Container, Owner>()

/** Leads from what the renderer draws to the scene, actor, video and so on that holds it. */
export const ownerOf = (node: Container | undefined): Owner | undefined => node && owners.get(node)

export function setOwner(node: Container, owner: Owner): void {
  owners.set(node, owner)
}

/**
 * Null, undefined and values without a type all give undefined, so the checks below answer false
 * instead of throwing.
 */
const typeOf = (value: unknown) => (value as { type?: unknown } | null | undefined)?.type

export const is_actor = (value: unknown): value is Actor => typeOf(value) === StageNodeType.Actor

export const is_actor_wrapper = (value: unknown): value is ActorWrapper =>
  typeOf(value) === WrapperType.ActorWrapper

export const is_scene = (value: unknown): value is StageScene =>
  typeOf(value) === StageNodeType.Scene
