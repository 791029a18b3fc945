import { useEffect, useState } from 'react';
import type { StageEventMap } from '#stage/core/stage_events.ts';
import { get_stage_facade } from '#stage/facade/stage_facade.ts';
import type { Placement } from './number_properties.ts';

/** The record as its actor stands on the stage while it is moved, turned or scaled there. */
export function useStagePlacement<Entity extends Placement & { id: string }>(entity: Entity): Entity {
  const [moved, set_moved] = useState<{ from: Entity; now: Entity }>();
  useEffect(() => {
    const { events } = get_stage_facade().core;
    let frame = 0;
    const follow = ({ target_id, data }: StageEventMap['actor:update']) => {
      if (target_id !== entity.id) return;
      cancelAnimationFrame(frame);
      const { position, scale, rotation = entity.rotation } = data;
      const now = { ...entity, ...position, scale: scale ? scale.x * 100 : entity.scale, rotation };
      frame = requestAnimationFrame(() => set_moved({ from: entity, now }));
    };
    events.add_listener('actor:update', follow);
    return () => {
      events.remove_listener('actor:update', follow);
      cancelAnimationFrame(frame);
    };
  }, [entity]);
  // A record that has changed since knows better.
  return moved?.from === entity ? moved.now : entity;
}
