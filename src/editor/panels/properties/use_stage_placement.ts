import { useEffect, useState } from 'react';
import { useAppSelector } from '#app/store/app_store.ts';
import type { RunType } from '#runtime/control/run_state.ts';
import type { StageEventMap } from '#stage/core/stage_events.ts';
import { get_stage_facade } from '#stage/facade/stage_facade.ts';
import type { Placement } from './number_properties.ts';

/** The record as its actor stands on the stage while it is moved, turned or scaled there. */
export function useStagePlacement<Entity extends Placement & { id: string }>(entity: Entity): Entity {
  const [moved, set_moved] = useState<{ from: Entity; run: RunType; now: Entity }>();
  const run = useAppSelector((state) => state.run_state.run_state);
  useEffect(() => {
    const { events } = get_stage_facade().core;
    let frame = 0;
    const follow = ({ target_id, data }: StageEventMap['actor:update']) => {
      if (target_id !== entity.id) return;
      cancelAnimationFrame(frame);
      const { position, scale, rotation = entity.rotation } = data;
      const now = { ...entity, ...position, scale: scale ? scale.x * 100 : entity.scale, rotation };
      frame = requestAnimationFrame(() => set_moved({ from: entity, run, now }));
    };
    events.add_listener('actor:update', follow);
    return () => {
      events.remove_listener('actor:update', follow);
      cancelAnimationFrame(frame);
    };
  }, [entity, run]);
  // A record that has changed since knows better, and after a run the actor stands where it stood before.
  return moved?.from === entity && moved.run === run ? moved.now : entity;
}
