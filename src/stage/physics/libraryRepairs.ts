import type { b2Fixture, b2TreeNode, b2World } from '@box2d/core'
import type { b2ParticleSystem } from '@box2d/particles'
import { b2StackQueue } from '@box2d/particles/dist/particle/b2_stack_queue.js'

import type { CollisionFilter } from './collisionFilter.ts'

/**
 * A shape that moves twice between two steps is listed twice. If it is gone by then, the library strikes out
 * only one of the two entries, and fails at every later step.
 */
export function forgetWhatIsGone(world: b2World): void {
  const broadPhase = world.GetContactManager().m_broadPhase
  broadPhase['UnBufferMove'] = (gone: b2TreeNode<unknown>) => {
    const moved: (b2TreeNode<unknown> | null)[] = broadPhase['m_moveBuffer']
    moved.forEach((node, index) => {
      if (node === gone) moved[index] = null
    })
  }
}

/** Once it is full, the library's queue copies itself at each push: large elastic bodies took many seconds. */
export function letQueuesGrow(): void {
  b2StackQueue.prototype.Push = function push(item) {
    this.m_buffer[this.m_back] = item
    this.m_back += 1
  }
}

/** The library asks the filter before it pushes particles away from a body, but not before it stops them there. */
export function letParticlesPass(system: b2ParticleSystem, filter: CollisionFilter): void {
  const callback = system['SolveCollision_callback']
  const stop = callback.ReportFixtureAndParticle
  callback.ReportFixtureAndParticle = (fixture: b2Fixture, child: number, index: number) => {
    if (filter.ShouldCollideFixtureParticle(fixture, system, index)) {
      stop.call(callback, fixture, child, index)
    }
  }
}
