import type { b2World } from '@box2d/core';

type Moves = { m_moveBuffer: unknown[]; UnBufferMove(shape: unknown): void };

/**
 * The engine notes each move of a shape until its next step, but forgets only one when the shape goes. The others would
 * make that step fail, and all further ones.
 */
export function forget_moves_of_removed_shapes(world: b2World) {
  const moves = world.GetContactManager().m_broadPhase as unknown as Moves;
  moves.UnBufferMove = (shape) => {
    const { m_moveBuffer } = moves;
    for (let at = m_moveBuffer.indexOf(shape); at >= 0; at = m_moveBuffer.indexOf(shape, at)) m_moveBuffer[at] = null;
  };
}
