import { useEffect, useState } from 'react';
import { useAppSelector } from '#app/store/app_store.ts';
import type { StageEventMap } from '#stage/core/stage_events.ts';
import { get_stage_facade } from '#stage/facade/stage_facade.ts';
import type { Placement } from './number_properties.ts';

/** The record as its actor stands on the stage while it is moved, turned or scaled there. */
export function useStagePlacement<Entity extends Placement & { id: string }>(entity: Entity): Entity {
  const [moved, set_moved] = useState<Entity>();
  const run = useAppSelector((state) => state.run_state.run_state);
  // biome-ignore lint/correctness/useExhaustiveDependencies: a run that starts ends a drag, and after it the actor stands where it stood before
  useEffect(() => {
    const { events } = get_stage_facade().core;
    let frame = 0;
    const follow = ({ target_id, data }: StageEventMap['actor:update']) => {
      if (target_id !== entity.id) return;
      cancelAnimationFrame(frame);
      const { position, scale, rotation = entity.rotation } = data;
      const now = { ...entity, ...position, scale: scale ? scale.x * 100 : entity.scale, rotation };
      frame = requestAnimationFrame(() => set_moved(now));
    };
    events.add_listener('actor:update', follow);
    return () => {
      events.remove_listener('actor:update', follow);
      cancelAnimationFrame(frame);
      set_moved(undefined);
    };
  }, [entity, run]);
  return moved ?? entity;
}
